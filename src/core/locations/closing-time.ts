import { CalendarRange } from '../models/calendar.model';
import { Dayjs } from '../util/date';

/** When hours really end. A restaurant that is open around the clock has a new range from each midnight on, and doesn't close then. */
export function closingTime(end: Dayjs, ranges: CalendarRange[] | null | undefined): Dayjs {
  return ranges?.find(({ start }) => start?.valueOf() === end.valueOf())?.end ?? end;
}
