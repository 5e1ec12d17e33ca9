import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Network } from '@capacitor/network';
import { Observable, fromEvent, map, merge } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Whether the device is connected, in a browser too. */
@Injectable({ providedIn: 'root' })
export class NetworkWatch {
  /** Each change of the connection, not its state at the start. */
  readonly connected: Observable<boolean> = Capacitor.isNativePlatform()
    ? pluginEvents<boolean>(inject(NgZone), (tell) =>
        Network.addListener('networkStatusChange', ({ connected }) => tell(connected)),
      )
    : // The plug-in would fetch code for the same two events, in vain when the connection is already gone.
      merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(map(({ type }) => type === 'online'));
}
