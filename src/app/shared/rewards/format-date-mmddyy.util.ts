import { dayjs } from '../../../core/util/date';

/** Returns the date in the device's time zone, such as "12/30/26"; an empty text if there is none. */
export function formatDateMMDDYY(date?: string | null): string {
  const day = date ? dayjs(date) : null;
  return day?.isValid() ? day.format('MM/DD/YY') : '';
}
