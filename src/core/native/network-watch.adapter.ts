import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Network } from '@capacitor/network';
import { Observable, fromEvent, map, merge } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Whether the device is connected, also in a browser. */
@Injectable({ providedIn: 'root' })
export class NetworkWatch {
  /** Emits each change, not the initial state. */
  readonly connected: Observable<boolean> = Capacitor.isNativePlatform()
    ? pluginEvents<boolean>(inject(NgZone), (emit) =>
        Network.addListener('networkStatusChange', ({ connected }) => emit(connected)),
      )
    : // The plug-in listens to the same two events, but can't load its code without a connection.
      merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(map(({ type }) => type === 'online'));
}
