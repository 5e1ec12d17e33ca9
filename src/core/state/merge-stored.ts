import { atOffset, dayjs } from '../util/date';

type Fields = Record<string, unknown>;

/**
 * Merges stored data into a record, field by field. If something differs, returns a new record of the same class,
 * because a page may show the old one. Otherwise returns the same record, so that selectors emit no change.
 */
export function mergeStored<T extends object>(own: T, stored: object): T {
  const fields = own as Fields;
  const changes = Object.entries(stored)
    // Skip computed fields of the class, such as `isOpen`, which can't be set. An older build has stored them.
    .filter(([key]) => Object.hasOwn(own, key) || !(key in own))
    .map(([key, value]): [string, unknown] => [key, merged(fields[key], value)])
    .filter(([key, value]) => value !== undefined && value !== fields[key]);
  if (!changes.length) return own;
  const copy = Array.isArray(own) ? [...own] : Object.assign(Object.create(Object.getPrototypeOf(own)), own);
  return Object.assign(copy, Object.fromEntries(changes));
}

function merged(own: unknown, value: unknown): unknown {
  // A time is stored as UTC text, so restore the time zone.
  if (dayjs.isDayjs(own) && typeof value === 'string') {
    const time = atOffset(value, own.utcOffset() / 60);
    return time.isSame(own) ? own : time;
  }
  return isRecord(own) && isRecord(value) && !isAnother(own, value) ? mergeStored(own, value) : value;
}

function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null;
}

/** Whether these are two different things, such as two restaurants or members, or a basket that was moved. */
function isAnother(own: Fields, value: Fields): boolean {
  return ['id', 'vendorid', 'userguid', 'placedAt'].some((key) => own[key] && value[key] && own[key] !== value[key]);
}
