import { CalendarRange } from '../models/calendar.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { atOffset, Dayjs } from '../util/date';
import { closingTime } from './closing-time';
import { OrderDay } from './order-day.model';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
/** The time between two order times. */
const STEP = 15 * MINUTE;

type OrderRules = Pick<Restaurant, 'utcoffset' | 'acceptsordersbeforeopening' | 'acceptsordersuntilclosing'>;

export interface OrderDaysQuestion {
  /** The opening hours in which the guest can order. */
  ranges: CalendarRange[] | null | undefined;
  restaurant: OrderRules;
  /** The earliest time at which the food can be ready. */
  earliest: Dayjs;
  now: Dayjs;
  /** The basket's time. Offered until it has passed, even before `earliest`, because the platform has accepted it. */
  wanted?: Dayjs | null;
  /** Whether to exclude the hours that begin today. */
  notToday?: boolean;
}

/** Returns the days and times for which the guest can order, sorted like `ranges`. */
export function buildOrderDays({ ranges, restaurant, notToday, ...question }: OrderDaysQuestion): OrderDay[] {
  const days = new Map<number, OrderDay>();
  const known = new Set<number>();
  // Compares the times as numbers, because there are hundreds of them.
  const dateOf = (instant: number) => Math.floor((instant + restaurant.utcoffset * 60 * MINUTE) / DAY);
  const today = dateOf(question.now.valueOf());
  const hours = (ranges ?? []).flatMap(({ start, end }) => (start && end ? { start, end } : []));
  const opensOn = (instant: number) =>
    hours.some(
      ({ start }) =>
        dateOf(start.valueOf()) === dateOf(instant) &&
        (restaurant.acceptsordersbeforeopening || start.valueOf() !== instant),
    );

  for (const range of hours) {
    if (notToday && dateOf(range.start.valueOf()) === today) continue;
    const closing = closingTime(range.end, ranges);
    for (const instant of timesWithin({ ...range, closing }, restaurant, question)) {
      const date = dateOf(instant);
      // A closing time at midnight starts a new day only if the restaurant opens on that day, too.
      const isOffered = days.has(date) || instant !== range.end.valueOf() || opensOn(instant);
      if (known.has(instant) || !isOffered) continue;
      known.add(instant);
      const time = atOffset(new Date(instant), restaurant.utcoffset);
      if (!days.has(date)) days.set(date, { day: time, label: dayLabel(time, date - today), times: [] });
      days.get(date)!.times.push(time);
    }
  }
  return [...days.values()];
}

/** Returns a time for every 15 minutes, counted from the full hour in which the restaurant opens, plus `delay`. */
function timesWithin(
  { start, end, closing }: Record<'start' | 'end' | 'closing', Dayjs>,
  restaurant: OrderRules,
  { earliest, now, wanted }: Pick<OrderDaysQuestion, 'earliest' | 'now' | 'wanted'>,
): number[] {
  const { dosNotSupportOrdersAtOpeningOffset = 0, dosNotSupportOrders2CloseOffset = 0 } = CoreEnvironment;
  const delay = restaurant.acceptsordersbeforeopening ? 0 : dosNotSupportOrdersAtOpeningOffset;
  const pause = restaurant.acceptsordersuntilclosing ? 0 : dosNotSupportOrders2CloseOffset;
  const last = Math.min(end.valueOf(), closing.valueOf() - pause * MINUTE);
  const first = Math.max(start.valueOf(), earliest.valueOf());
  const accepted = wanted?.isAfter(now) && wanted.valueOf();
  const times: number[] = [];
  for (let time = start.startOf('hour').valueOf() + delay * MINUTE; time <= last; time += STEP) {
    if (time >= first || time === accepted) times.push(time);
  }
  return times;
}

function dayLabel(day: Dayjs, ahead: number): string {
  return day.format(`${['[Today]', '[Tomorrow]'][ahead] ?? 'dddd'}, MMMM Do`);
}
