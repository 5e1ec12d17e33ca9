import { Restaurant } from '../models/restaurant.model';
import { toRadians } from '../util/number';

/** A place on earth, in degrees. */
export interface Point {
  latitude: number;
  longitude: number;
}

const EARTH_RADIUS_KM = 6371;
const MILES_PER_KILOMETRE = 0.621371;

/** `toRadians` under the name that brands use. */
export const calcRadius = toRadians;

/** Distance in miles, rounded to two decimals. */
export function findDistance(a: Point, b: Point): number {
  const height = Math.sin(toRadians(a.latitude - b.latitude) / 2) ** 2;
  const width = Math.sin(toRadians(a.longitude - b.longitude) / 2) ** 2;
  const half = height + Math.cos(toRadians(b.latitude)) * Math.cos(toRadians(a.latitude)) * width;
  const kilometres = 2 * Math.atan2(Math.sqrt(half), Math.sqrt(1 - half)) * EARTH_RADIUS_KM;
  return Math.round(kilometres * MILES_PER_KILOMETRE * 100) / 100;
}

/** Sorts by distance, then by name. */
export function distanceBetweenLocations(a: Restaurant, b: Restaurant): number {
  return (a.distance ?? 0) - (b.distance ?? 0) || a.name.localeCompare(b.name);
}
