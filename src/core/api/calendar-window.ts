import { dayjs } from '../util/date';
import type { Pairs } from './platform-client.service';

/** Asks for the opening hours of restaurants along with them: from yesterday to some days ahead. */
export function calendarWindow(daysAhead: number): Pairs {
  const today = dayjs();
  return [
    ['gorvel', 'calendars'],
    ['gorvel_calendars_from', today.subtract(1, 'day').format('YYYYMMDD')],
    ['gorvel_calendars_to', today.add(daysAhead, 'day').format('YYYYMMDD')],
  ];
}
