import { Dayjs } from '../util/date';

/** One day on which an order can be had, with its times; all of them on the restaurant's clock. */
export interface OrderDay {
  /** The first time that was found for the day. */
  day: Dayjs;
  /** "Today, March 5th" */
  label: string;
  times: Dayjs[];
}
