import type { Pairs } from './platform-client.service';

/** Returns the parameters that add opening hours to restaurants, from yesterday to `daysAhead`. */
export function calendarWindow(daysAhead: number): Pairs {
  return [
    ['gorvel', 'calendars'],
    ['gorvel_calendars_from', dayFromNow(-1)],
    ['gorvel_calendars_to', dayFromNow(daysAhead)],
  ];
}

/** Returns the date in the platform's format, "20261224". */
function dayFromNow(days: number): string {
  const day = new Date();
  day.setDate(day.getDate() + days);
  const parts = [day.getFullYear(), day.getMonth() + 1, day.getDate()];
  return parts.map((part) => String(part).padStart(2, '0')).join('');
}
