import { Injectable, NgZone, inject } from '@angular/core';
import { Network } from '@capacitor/network';
import { pluginEvents } from './plugin-events';

/** Whether the device is connected, in a browser too. */
@Injectable({ providedIn: 'root' })
export class NetworkWatch {
  /** Each change of the connection, not its state at the start. */
  readonly connected = pluginEvents<boolean>(inject(NgZone), (tell) =>
    Network.addListener('networkStatusChange', ({ connected }) => tell(connected)),
  );
}
