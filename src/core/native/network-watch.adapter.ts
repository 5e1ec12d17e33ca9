import { Injectable, NgZone, inject } from '@angular/core';
import { Network } from '@capacitor/network';
import { Observable } from 'rxjs';

/** Whether the device is connected, in a browser too. */
@Injectable({ providedIn: 'root' })
export class NetworkWatch {
  private readonly zone = inject(NgZone);

  /** Each change of the connection, not its state at the start. */
  readonly connected = new Observable<boolean>((subscriber) => {
    const listener = Network.addListener('networkStatusChange', ({ connected }) =>
      this.zone.run(() => subscriber.next(connected)),
    );
    return () => void listener.then((handle) => handle.remove());
  });
}
