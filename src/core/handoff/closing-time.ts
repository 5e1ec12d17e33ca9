import { CalendarRange } from '../models/calendar.model';
import { Dayjs } from '../util/date';

/** Returns the real closing time, because hours after midnight are in the next range. */
export function closingTime(end: Dayjs, ranges: CalendarRange[] | null | undefined): Dayjs {
  return ranges?.find(({ start }) => start?.valueOf() === end.valueOf())?.end ?? end;
}
