import { Order } from '../../../core/models/order.model';
import { RadarReport } from '../../../core/native/radar.adapter';
import { nowAt, zonedTime } from '../../../core/util/date';

/** The time until an order is ready, if the platform doesn't say. */
const USUAL_SECONDS = 600;

/** How the phone's position is tracked, in seconds and metres. */
export const TRACKING = {
  desiredStoppedUpdateInterval: 30,
  fastestStoppedUpdateInterval: 30,
  desiredMovingUpdateInterval: 30,
  fastestMovingUpdateInterval: 30,
  desiredSyncInterval: 20,
  desiredAccuracy: 'high',
  stopDuration: 140,
  stopDistance: 70,
  sync: 'all',
  replay: 'none',
  useStoppedGeofence: false,
  useMovingGeofence: false,
  stoppedGeofenceRadius: 0,
  movingGeofenceRadius: 0,
  syncGeofences: false,
  beacons: false,
  showBlueBar: true,
  foregroundServiceEnabled: true,
};

export const NOTICE = {
  text: 'Order in Progress. Location Tracking Started.',
  updatesOnly: false,
  importance: 2,
  activity: 'com.qzworks.bexwood.development.MainActivity',
};

/** Returns the trip by car to a restaurant, which is named by its external reference. */
export function arrivalTrip(order: Order, destination: string) {
  const ready = zonedTime(order.readytime, order.restaurant?.utcoffset) ?? nowAt().add(USUAL_SECONDS, 'seconds');
  return {
    externalId: order.oloid,
    destinationGeofenceExternalId: destination,
    destinationGeofenceTag: 'onsite',
    mode: 'car',
    scheduledArrivalAt: ready.toDate(),
  };
}

/** Whether the phone has left the restaurant of its trip. Other restaurants on the way don't count. */
export function hasLeft({ events, user }: RadarReport): boolean {
  const trip = user?.trip;
  return events.some(
    ({ type, geofence }) =>
      type === 'user.exited_geofence' &&
      !!trip &&
      trip.destinationGeofenceTag === geofence?.tag &&
      trip.destinationGeofenceExternalId === geofence?.externalId,
  );
}
