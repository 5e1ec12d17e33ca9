import { CoreEnvironment } from '../settings/core-environment';
import { Params } from './analytics-event-builder';

/**
 * Returns a copy without `null`, `undefined` and objects that were empty, but with 0, `false` and empty texts. Outside
 * the phone app, an empty `user_id` also stays, because it shows that the member has signed out.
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
