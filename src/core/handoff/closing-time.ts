import { CalendarRange } from '../models/calendar.model';
import { Dayjs } from '../util/date';

/** Returns the closing time: `end`, or the end of the next range if that begins at `end`, as at midnight. */
export function closingTime(end: Dayjs, ranges: CalendarRange[] | null | undefined): Dayjs {
  return ranges?.find(({ start }) => start?.valueOf() === end.valueOf())?.end ?? end;
}
