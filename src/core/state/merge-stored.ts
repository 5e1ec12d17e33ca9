import { atOffset, dayjs } from '../util/date';

type Fields = Record<string, unknown>;

/**
 * Writes stored data over current records, part by part. A record keeps its identity and its class, so nobody who watches
 * it is woken; a list is copied.
 */
export function mergeStored<T extends object>(current: T, stored: object): T {
  const target = current as Fields;
  for (const [key, value] of Object.entries(stored)) {
    if (key !== '__proto__') target[key] = merged(target[key], value);
  }
  return current;
}

function merged(own: unknown, value: unknown): unknown {
  // A time is stored as a UTC text and keeps the zone that it had.
  if (dayjs.isDayjs(own) && typeof value === 'string') return atOffset(value, own.utcOffset() / 60);
  if (!isRecord(own) || !isRecord(value) || isAnother(own, value)) return value;
  return mergeStored(Array.isArray(own) ? [...own] : own, value);
}

function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null;
}

/** Two restaurants, baskets or members are never mixed. */
function isAnother(own: Fields, value: Fields): boolean {
  return ['id', 'userguid'].some((key) => own[key] && value[key] && own[key] !== value[key]);
}
