import { Injectable, NgZone, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { NEVER } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Emits when the phone app enters or leaves the background. Never emits in a browser. */
@Injectable({ providedIn: 'root' })
export class AppLifecycle {
  private readonly zone = inject(NgZone);

  readonly isNative = Capacitor.isNativePlatform();
  readonly pause = this.isNative ? pluginEvents<void>(this.zone, (emit) => App.addListener('pause', emit)) : NEVER;
  readonly resume = this.isNative ? pluginEvents<void>(this.zone, (emit) => App.addListener('resume', emit)) : NEVER;
}
