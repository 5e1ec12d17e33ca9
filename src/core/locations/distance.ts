import { Restaurant } from '../models/restaurant.model';

/** A place on earth, in degrees. */
export interface Point {
  latitude: number;
  longitude: number;
}

const EARTH_RADIUS = 6371;
const MILES_PER_KILOMETRE = 0.621371;

export const calcRadius = (degrees: number): number => (degrees * Math.PI) / 180;

/** Miles as the crow flies, to two decimals. */
export function findDistance(a: Point, b: Point): number {
  const height = Math.sin(calcRadius(a.latitude - b.latitude) / 2) ** 2;
  const width = Math.sin(calcRadius(a.longitude - b.longitude) / 2) ** 2;
  const half = height + Math.cos(calcRadius(b.latitude)) * Math.cos(calcRadius(a.latitude)) * width;
  const kilometres = 2 * Math.atan2(Math.sqrt(half), Math.sqrt(1 - half)) * EARTH_RADIUS;
  return Math.round(kilometres * MILES_PER_KILOMETRE * 100) / 100;
}

/** Sorts the nearest first, and those equally far by name. */
export function distanceBetweenLocations(a: Restaurant, b: Restaurant): number {
  return (a.distance ?? 0) - (b.distance ?? 0) || a.name.localeCompare(b.name);
}
