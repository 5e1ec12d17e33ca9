import { CalendarRange } from '../models/calendar.model';
import { Dayjs } from '../util/date';

/** For guests who want food now, shortly before all hand-offs end. */
export const CLOSES_SOON = 'This restaurant closes soon and takes no more orders for now.';

/** Returns the closing time: `end`, or the end of the next range if that begins at `end`, as at midnight. */
export function closingTime(end: Dayjs, ranges: CalendarRange[] | null | undefined): Dayjs {
  return ranges?.find(({ start }) => start?.valueOf() === end.valueOf())?.end ?? end;
}
