import { CmsContent } from '../models/cms-content.model';
import { dayjs, nowAt } from '../util/date';

type Schedule = Pick<CmsContent, 'startsAt' | 'endsAt' | 'startTime' | 'endTime' | 'daysOfWeek'>;

/** Whether a content entry is shown now, by the device's clock. Hours that pass midnight belong to the first day. */
export function isScheduled({ startsAt, endsAt, startTime, endTime, daysOfWeek }: Schedule): boolean {
  const now = nowAt();
  if ((startsAt && now.isBefore(dayjs(startsAt))) || (endsAt && now.isAfter(dayjs(endsAt)))) return false;
  const minute = now.hour() * 60 + now.minute();
  const start = startTime ? minuteOf(startTime) : 0;
  const end = endTime ? minuteOf(endTime) : 24 * 60;
  const isPastMidnight = start > end && minute <= end;
  const isInHours = start > end ? minute >= start || isPastMidnight : minute >= start && minute <= end;
  const day = (isPastMidnight ? now.subtract(1, 'day') : now).format('dddd');
  return isInHours && (!daysOfWeek || daysOfWeek.toLowerCase().includes(day.toLowerCase()));
}

/** Converts "9:30 PM" to the minute of the day. */
function minuteOf(text: string): number {
  const time = dayjs(text, 'h:mm A');
  return time.hour() * 60 + time.minute();
}
