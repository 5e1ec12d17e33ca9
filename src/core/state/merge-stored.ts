import { atOffset, dayjs } from '../util/date';

type Fields = Record<string, unknown>;

/**
 * The record with stored data laid over it, part by part. What differs comes as a new record of the same class: the old one may
 * stand on a page. Where nothing does it is the very same record, so that nobody who watches it is woken.
 */
export function mergeStored<T extends object>(own: T, stored: object): T {
  const fields = own as Fields;
  const changes = Object.entries(stored)
    // What the class itself brings, such as whether a restaurant is open, can't be set. An older build has stored it.
    .filter(([key]) => Object.hasOwn(own, key) || !(key in own))
    .map(([key, value]): [string, unknown] => [key, merged(fields[key], value)])
    .filter(([key, value]) => value !== undefined && value !== fields[key]);
  if (!changes.length) return own;
  const copy = Array.isArray(own) ? [...own] : Object.assign(Object.create(Object.getPrototypeOf(own)), own);
  return Object.assign(copy, Object.fromEntries(changes));
}

function merged(own: unknown, value: unknown): unknown {
  // A time is stored as a UTC text and keeps the zone that it had.
  if (dayjs.isDayjs(own) && typeof value === 'string') {
    const time = atOffset(value, own.utcOffset() / 60);
    return time.isSame(own) ? own : time;
  }
  return isRecord(own) && isRecord(value) && !isAnother(own, value) ? mergeStored(own, value) : value;
}

function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null;
}

/** Two restaurants, baskets, members or last orders are never mixed. */
function isAnother(own: Fields, value: Fields): boolean {
  return ['id', 'userguid', 'placedAt'].some((key) => own[key] && value[key] && own[key] !== value[key]);
}
