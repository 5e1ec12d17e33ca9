/*
 * Passes user data and trips to the phone's Radar plug-in and turns its events into observables.
 * `startTrip` begins a trip and `completeTrip` or `cancelTrip` ends it; `stopTracking` is a
 * separate call that neither of them makes. The methods don't look at `isAvailable`, so callers
 * must check it first, or the promises reject where the plug-in is missing.
 */
import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor, PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { pluginEvents } from './plugin-events';

export interface RadarTrip {
  externalId: string;
  destinationGeofenceTag?: string;
  destinationGeofenceExternalId?: string;
}

export interface RadarUser {
  trip?: RadarTrip | null;
}

export interface RadarEvent {
  type: string;
  geofence?: { tag?: string; externalId?: string };
}

export interface RadarReport {
  events: RadarEvent[];
  user?: RadarUser;
}

interface RadarPlugin {
  addListener<Data>(event: string, listener: (data: Data) => void): Promise<PluginListenerHandle>;
  setUserId(options: { userId: string }): Promise<void>;
  setMetadata(options: { metadata: object }): Promise<void>;
  trackOnce(): Promise<unknown>;
  setForegroundServiceOptions(options: { options: object }): Promise<void>;
  startTrip(options: { options: { tripOptions: object; trackingOptions: object } }): Promise<object>;
  completeTrip(): Promise<{ trip?: RadarTrip }>;
  cancelTrip(): Promise<{ trip?: RadarTrip }>;
  stopTracking(): Promise<void>;
}

const plugin = registerPlugin<RadarPlugin>('Radar');

/** Tracks the phone on its way to a restaurant. Not available in browsers, and in phone apps built without it. */
@Injectable({ providedIn: 'root' })
export class Radar {
  readonly isAvailable = Capacitor.isPluginAvailable('Radar');
  private readonly zone = inject(NgZone);

  /**
   * These fields must stay below `zone`, which `eventsOf` reads while the object is built.
   * Listeners are added on subscription and removed on unsubscription.
   */
  readonly reports = this.eventsOf<RadarReport>('events');
  readonly locations = this.eventsOf<{ user?: RadarUser }>('location');
  readonly errors = this.eventsOf<object>('error');

  /** `trackOnce` sends the new data with the position. */
  async nameUser(metadata: object, userId?: string): Promise<void> {
    // Without an id, or with an empty one, this step is skipped and an id set earlier isn't
    // cleared here.
    if (userId) await plugin.setUserId({ userId });
    // Each step waits for the one before, so if the metadata can't be set, no position is
    // requested.
    await plugin.setMetadata({ metadata });
    await plugin.trackOnce();
  }

  /** `notice` is shown by Android while the phone is tracked. */
  async startTrip(tripOptions: object, trackingOptions: object, notice: object): Promise<object> {
    // The notice is in place before tracking can begin. If setting it rejects, no trip is started.
    await plugin.setForegroundServiceOptions({ options: notice });
    return plugin.startTrip({ options: { tripOptions, trackingOptions } });
  }

  completeTrip(): Promise<{ trip?: RadarTrip }> {
    return plugin.completeTrip();
  }

  cancelTrip(): Promise<{ trip?: RadarTrip }> {
    return plugin.cancelTrip();
  }

  stopTracking(): Promise<void> {
    return plugin.stopTracking();
  }

  private eventsOf<T>(event: string) {
    return pluginEvents<T>(this.zone, (emit) => plugin.addListener(event, emit));
  }
}
