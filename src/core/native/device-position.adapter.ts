import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Geolocation, PositionOptions } from '@capacitor/geolocation';

interface Position {
  coords: { latitude: number; longitude: number };
}

/** Where the device is. */
@Injectable({ providedIn: 'root' })
export class DevicePosition {
  /** Whether the phone itself answers, not its browser. */
  isNative(): boolean {
    return Capacitor.isNativePlatform();
  }

  /** False in a browser that can't tell. */
  isAvailable(): boolean {
    return this.isNative() || 'geolocation' in navigator;
  }

  /** Asks the owner when she hasn't decided yet; fails when she refuses and when the place can't be found. */
  read(options?: PositionOptions): Promise<Position> {
    if (this.isNative()) return Geolocation.getCurrentPosition(options);
    // The plug-in does the same, but has to be fetched first.
    return new Promise((found, refused) =>
      navigator.geolocation.getCurrentPosition(found, refused, { timeout: 10_000, ...options }),
    );
  }
}
