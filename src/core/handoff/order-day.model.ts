import { Dayjs } from '../util/date';

/** One day on which an order can be had, with its times; all of them on the restaurant's clock. */
export interface OrderDay {
  /** The first time that was found for the day. */
  day: Dayjs;
  /** "Today, March 5th" */
  label: string;
  times: Dayjs[];
}

/** Whether two lists offer the same days and times. */
export function isSameOffer(days: OrderDay[], others: OrderDay[]): boolean {
  return textOf(days) === textOf(others);
}

const textOf = (days: OrderDay[]) => days.map(({ label, times }) => `${label}: ${times.map(Number)}`).join();
