import { Refusal } from '../ground/errors';
import { CITIES, STORES, type City } from './stores.data';

interface Point {
  latitude: number;
  longitude: number;
}

/** A place found for a typed text. Without a `number` the app refuses it as a delivery address. */
export interface Place extends Point {
  number: string;
  street: string;
  city: City;
  zip: string;
}

const MILES_A_DEGREE = 69;
const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Good enough within a few hundred miles. */
export function milesBetween(one: Point, other: Point) {
  const north = one.latitude - other.latitude;
  const east = (one.longitude - other.longitude) * Math.cos(radians(other.latitude));
  return Math.hypot(north, east) * MILES_A_DEGREE;
}

/** Moves a point by miles north and east. */
export function pointBeside({ latitude, longitude }: Point, north: number, east: number): Point {
  const round = (degrees: number) => Math.round(degrees * 1e5) / 1e5;
  return {
    latitude: round(latitude + north / MILES_A_DEGREE),
    longitude: round(longitude + east / (MILES_A_DEGREE * Math.cos(radians(latitude)))),
  };
}

/** The city with a restaurant whose zip code has the same first three digits. */
const cityOfZip = (zip: string) => {
  const near = /^\d{5}/.test(zip) && STORES.find(({ address }) => address[2].slice(0, 3) === zip.slice(0, 3));
  return near ? CITIES.find(({ name }) => name === near.city) : undefined;
};

/** Finds places by text. Knows only the sample cities, but accepts any street in them. */
export function findPlaces(text: string, near?: Point): Place[] {
  const typed = text.trim().replace(/\s+/g, ' ');
  if (/broken/i.test(typed)) throw Refusal.ordering(860);
  if (!typed || /zzz/i.test(typed)) return [];
  const begun = CITIES.filter(({ name }) => typed.length > 2 && name.toLowerCase().startsWith(typed.toLowerCase()));
  if (begun.length) return begun.map((city) => placeIn(city, ''));
  const named = cityIn(typed);
  if (named) return [placeIn(named.city, typed.slice(0, named.at), named.zip)];
  return near ? [placeIn(nearestCity(near), typed)] : [];
}

function nearestCity(point: Point) {
  return CITIES.reduce((best, city) => (milesBetween(point, city) < milesBetween(point, best) ? city : best));
}

/** Finds the city by name, zip code or state. `at` is where the street ends in the text. */
function cityIn(text: string): { city: City; at: number; zip?: string } | undefined {
  const code = [...text.matchAll(/\b\d{5}\b/g)].filter(([digits]) => cityOfZip(digits)).at(-1);
  const [zip, byZip] = code ? [code[0], cityOfZip(code[0])] : [];
  const last = (words: string) => text.toLowerCase().lastIndexOf(words.toLowerCase());
  const [named] = [...CITIES].sort((one, other) => last(other.name) - last(one.name));
  if (last(named.name) >= 0) return { city: named, at: last(named.name), zip: byZip === named ? zip : undefined };
  if (code && byZip) return { city: byZip, at: code.index, zip };
  for (const city of CITIES) {
    const state = new RegExp(`\\b(${city.state}|${city.stateName})\\b`).exec(text);
    if (state) return { city, at: state.index };
  }
  return undefined;
}

function placeIn(city: City, words: string, zip?: string): Place {
  const [, number = '', rest] = /^(\d+\w?(?= ))?(.*)$/.exec(words.trim()) ?? [];
  const street = rest.split(',')[0].trim();
  const place = { number, street, city, zip: zip ?? STORES.find((store) => store.city === city.name)!.address[2] };
  if (!street) return { ...place, latitude: city.latitude, longitude: city.longitude };
  return { ...place, ...pointFor(`${number} ${street}`.toLowerCase(), city) };
}

/** Returns the same point for the same address: within three miles of the centre, or 200 miles away for "faraway". */
function pointFor(street: string, city: City): Point {
  const hash = [...street].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 1_000_003, 7);
  const miles = /faraway/.test(street) ? 200 : (hash % 300) / 100;
  return pointBeside(city, miles * Math.cos(hash), miles * Math.sin(hash));
}
