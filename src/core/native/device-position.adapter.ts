import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Geolocation, PositionOptions } from '@capacitor/geolocation';

interface Position {
  coords: { latitude: number; longitude: number };
}

@Injectable({ providedIn: 'root' })
export class DevicePosition {
  /** Whether this is the phone app, not a browser. */
  isNative(): boolean {
    return Capacitor.isNativePlatform();
  }

  /** `false` in a browser without geolocation. */
  isAvailable(): boolean {
    return this.isNative() || 'geolocation' in navigator;
  }

  /** Asks for permission if needed. Rejects if the guest refuses or the position can't be found. */
  read(options?: PositionOptions): Promise<Position> {
    if (this.isNative()) return Geolocation.getCurrentPosition(options);
    // The plug-in does the same, but would have to be loaded first.
    return new Promise((found, refused) =>
      navigator.geolocation.getCurrentPosition(found, refused, { timeout: 10_000, ...options }),
    );
  }
}
