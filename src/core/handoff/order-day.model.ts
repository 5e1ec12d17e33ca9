import { Dayjs } from '../util/date';

/** A day on which the guest can order, with its times in the restaurant's time zone. */
export interface OrderDay {
  /** A time on this day, but not necessarily one of `times`. */
  day: Dayjs;
  /** Such as "Today, March 5th". */
  label: string;
  times: Dayjs[];
}

/** Whether two lists offer the same days and times. */
export function isSameOffer(days: OrderDay[], others: OrderDay[]): boolean {
  return textOf(days) === textOf(others);
}

const textOf = (days: OrderDay[]) => days.map(({ label, times }) => `${label}: ${times.map(Number)}`).join();
