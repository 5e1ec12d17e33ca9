import { Injectable, inject } from '@angular/core';
import { DeviceInfo } from '../native/device-info.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { keepText } from '../util/browser-storage';
import { TRACE } from '../util/failure-record';

const SESSION = 'gv_session_id';

/** The ids by which the platform's log finds the requests of one device and of one visit. */
@Injectable({ providedIn: 'root' })
export class TraceIds {
  private readonly device = inject(DeviceInfo);

  /** One for each installation or browser profile; on the phone made from the device's own identifier. */
  async traceId(): Promise<string> {
    const id = localStorage.getItem(TRACE) ?? (CoreEnvironment.isMobileApp ? await this.deviceId() : randomId());
    keepText(localStorage, TRACE, id);
    keepText(sessionStorage, TRACE, id);
    return id;
  }

  sessionId(): string {
    const id = sessionStorage.getItem(SESSION) ?? randomId();
    keepText(sessionStorage, SESSION, id);
    return id;
  }

  private async deviceId(): Promise<string> {
    const identifier = await this.device.identifier();
    return identifier ? guidForm(btoa(identifier).replaceAll('=', '')) : randomId();
  }
}

/** Browsers offer UUIDs on secure pages only. */
function randomId(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))];
  return guidForm(bytes.map((byte) => byte.toString(16).padStart(2, '0')).join(''));
}

/** Groups of 8, 4, 4, 4, 4 and 8 characters; the rest is dropped. */
function guidForm(text: string): string {
  const [, ...groups] = /^(.{0,8})(.{0,4})(.{0,4})(.{0,4})(.{0,4})(.{0,8})/.exec(text) ?? [];
  return groups.filter(Boolean).join('-');
}
