import { InjectionToken } from '@angular/core';

interface CollectorOptions {
  /** The merchant's id at the service. */
  clientID: string;
  environment: 'PROD' | 'TEST';
  isSinglePageApp: boolean;
}

/** Gathers data about the device in the background and reports it to a service that knows fraudsters by it. */
type DeviceDataCollector = (options: CollectorOptions, sessionId: string) => unknown;

/** The service's library, which a deployment with an account there provides. Without it nothing is gathered. */
export const DeviceDataCollector = new InjectionToken<DeviceDataCollector>('DeviceDataCollector', {
  providedIn: 'root',
  factory: () => () => undefined,
});
