import { Injectable } from '@angular/core';
import { Capacitor, PermissionState } from '@capacitor/core';
import { Geolocation } from '@capacitor/geolocation';

@Injectable({ providedIn: 'root' })
export class LocationPermission {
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
