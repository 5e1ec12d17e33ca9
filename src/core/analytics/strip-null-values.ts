import { CoreEnvironment } from '../settings/core-environment';
import { Params } from './analytics-event-builder';

/**
 * A copy of an event without what is missing or empty; zero, false and the empty text say something and stay. On the web
 * an empty user id stays too: it tells the tag manager that nobody is signed in any more.
 */
export function stripNullValues(record?: object | null): Params {
  const kept = Object.entries(record ?? {}).filter(([key, value]) => {
    if (value == null) return key === 'user_id' && !CoreEnvironment.isMobileApp;
    return typeof value !== 'object' || Object.keys(value).length > 0;
  });
  return Object.fromEntries(kept.map(([key, value]) => [key, cleaned(value)]));
}

function cleaned(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  return Array.isArray(value) ? Object.values(stripNullValues(value)) : stripNullValues(value);
}
