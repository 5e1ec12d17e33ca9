import { Injectable } from '@angular/core';
import { Capacitor, PermissionState } from '@capacitor/core';
import { Geolocation } from '@capacitor/geolocation';
import { EMPTY, catchError, defer, fromEvent, switchMap } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class LocationPermission {
  /** Emits when the permission changes, for example in the browser's settings. Never emits where this isn't supported. */
  readonly changes = defer(() => navigator.permissions.query({ name: 'geolocation' })).pipe(
    switchMap((status) => fromEvent(status, 'change')),
    catchError(() => EMPTY),
  );

  async state(): Promise<PermissionState> {
    return (await Geolocation.checkPermissions()).location;
  }

  /** A browser asks only when the position is read. */
  async request(): Promise<PermissionState> {
    if (Capacitor.isNativePlatform()) return (await Geolocation.requestPermissions()).location;
    await Geolocation.getCurrentPosition().catch(() => undefined);
    return this.state();
  }
}
