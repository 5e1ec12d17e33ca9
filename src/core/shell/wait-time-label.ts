import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { Order } from '../models/order.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Dayjs, nowAt, zonedTime } from '../util/date';

const QUARTER = 15;

/** The labels of an ASAP order, of a scheduled one, and of a scheduled one in a sentence. */
const LABELS: Record<HandoffMode, [asap: string, scheduled: string, sentence: string]> = {
  pickup: ['ASAP', 'Pickup Time', 'Scheduled for pickup'],
  curbside: ['', 'Pickup Time', 'Scheduled for pickup'],
  drivethru: ['', '', ''],
  dinein: ['', '', ''],
  delivery: ['', '', ''],
  dispatch: ['ASAP', 'Delivery Time', 'Delivery Time'],
};

export function earliestReadyMoment(item: Basket | Order): Dayjs {
  return zoned(item, item instanceof Basket ? item.earliestreadytime : item.readytime);
}

/** Returns a label such as "Pickup Time", and the time: minutes, or day and hour. Both may be empty. */
export function waitTimeLabel(item: Basket | Order): [string, string] {
  return labelAndTime(item, true);
}

/** Returns label and time as one text: "ASAP (12 - 17 minutes.)". */
export function waitTimeText(item: Basket | Order): string {
  const [label, time] = labelAndTime(item, false);
  return `${label} (${time}.)`;
}

/** Says that a scheduled order has lost its time. `now` says when it is for instead. */
export function lostTimeText(time: Dayjs, now = 'It is now for as soon as possible.'): string {
  return `Your order was for ${time.format('h:mm A')}. ${now}`;
}

function labelAndTime(item: Basket | Order, asPair: boolean): [string, string] {
  const isAsap = item.inASAPMode();
  // The platform may leave out the mode.
  const [asap, scheduled, sentence] = LABELS[item.deliverymode ?? 'pickup'];
  if (isAsap && CoreEnvironment.showTimeReadyRange) {
    const [lower, upper] = item instanceof Basket ? item.getReadyRange() : orderRange(item);
    return [asap, `${lower} - ${upper} minutes`];
  }
  if (!isAsap && !item.inLaterMode()) return ['', ''];
  return [asPair ? scheduled : sentence, scheduleTime(item, asPair)];
}

function orderRange(order: Order): [number, number] {
  const { orderWindow, offsetOrderTime, orderTimeOffsetMinutes = 0 } = CoreEnvironment;
  const wait = earliestReadyMoment(order).diff(zoned(order, order.timeplaced), 'minute');
  const lower = wait + (orderWindow?.lower ?? 0);
  const delay = offsetOrderTime ? Math.max(0, orderTimeOffsetMinutes - lower) : 0;
  return [lower + delay, wait + (orderWindow?.upper ?? 0) + delay];
}

function scheduleTime(item: Basket | Order, asPair: boolean): string {
  const wanted = item instanceof Basket && item.timewanted;
  const exact = wanted ? zoned(item, wanted) : earliestReadyMoment(item);
  const past = exact.minute() % QUARTER;
  const time = past ? exact.add(QUARTER - past, 'minute') : exact;
  const today = nowAt(item.restaurant?.utcoffset);
  const isOn = (day: Dayjs) => time.format('YYYYMMDD') === day.format('YYYYMMDD');
  if (isOn(today)) return time.format(asPair ? '[Today at] h:mmA' : '[today at] h:mmA');
  if (isOn(today.add(1, 'day'))) return time.format(asPair ? '[Tomorrow at] h:mmA' : '[tomorrow at] h:mmA');
  return time.format('dddd, MMMM D [at] h:mmA');
}

/** Returns `time` in the restaurant's time zone, or the device's current time if `time` is missing or invalid. */
function zoned(item: Basket | Order, time?: Dayjs | string | null): Dayjs {
  return zonedTime(time, item.restaurant?.utcoffset) ?? nowAt();
}
