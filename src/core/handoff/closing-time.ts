import { CalendarRange } from '../models/calendar.model';
import { Dayjs } from '../util/date';

/** When hours really end: around the clock, a new range begins at each midnight and the restaurant doesn't close. */
export function closingTime(end: Dayjs, ranges: CalendarRange[] | null | undefined): Dayjs {
  return ranges?.find(({ start }) => start?.valueOf() === end.valueOf())?.end ?? end;
}
