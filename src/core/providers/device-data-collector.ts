import { InjectionToken } from '@angular/core';

interface CollectorOptions {
  /** The merchant's id at the service. */
  clientID: string;
  environment: 'PROD' | 'TEST';
  isSinglePageApp: boolean;
}

/** Collects device data in the background, for a service that detects fraud. */
type DeviceDataCollector = (options: CollectorOptions, sessionId: string) => unknown;

/** The service's library, provided by a deployment that has an account. By default nothing is collected. */
export const DeviceDataCollector = new InjectionToken<DeviceDataCollector>('DeviceDataCollector', {
  providedIn: 'root',
  factory: () => () => undefined,
});
