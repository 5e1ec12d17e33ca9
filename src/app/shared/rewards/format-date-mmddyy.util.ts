import { dayjs } from '../../../core/util/date';

/** The last day of an offer on the clock of the device, "12/30/26"; nothing for an offer without end. */
export function formatDateMMDDYY(date?: string | null): string {
  const day = date ? dayjs(date) : null;
  return day?.isValid() ? day.format('MM/DD/YY') : '';
}
