import { PostalAddress } from '../models/address-line';
import { HandoffMode } from '../models/basket-mode';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { menuProductOf } from '../models/menu-lookups';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { waitTimeLabel } from '../shell/wait-time-label';
import { Dayjs, nowAt, zonedTime } from '../util/date';
import { readyCountdown } from './ready-countdown';

/** Texts about a placed order: its state, time and place. Screens share them, so that they match. */

const SCHEDULE = 'h:mm a, MMM Do';

/** The settings with the brand's instructions. */
const INSTRUCTIONS: Record<HandoffMode, `default${'Pickup' | 'Curbside' | 'Dispatch'}Message`> = {
  pickup: 'defaultPickupMessage',
  curbside: 'defaultCurbsideMessage',
  drivethru: 'defaultPickupMessage',
  dinein: 'defaultPickupMessage',
  delivery: 'defaultDispatchMessage',
  dispatch: 'defaultDispatchMessage',
};

/** The order's state as text: "In Progress", "Scheduled 5:30 pm, Jan 3rd". */
export function orderState(order: Order): string {
  if (order.status === 'Pending Manual Fire') return 'Order Not Started';
  const ready = order.isScheduledOrder() && readyMoment(order);
  return ready ? `${order.status} ${ready.format(SCHEDULE)}` : (order.status ?? '');
}

/** When the order is ready, or its final state. `withHandOff` usually adds a label, such as "Pickup Time". */
export function timeTilReady(order: Order, withHandOff: boolean): string | [string, string] {
  if (order.status === 'Canceled') return 'Canceled';
  if (order.status === 'Completed') return finalState(order);
  const { showTimeReadyRange, countDownReadyTime } = CoreEnvironment;
  if (showTimeReadyRange && countDownReadyTime) return readyCountdown(order, withHandOff);
  const label = waitTimeLabel(order);
  return withHandOff ? label : label[1];
}

/** The time at which the order is ready, rounded up to five minutes: "02:35pm". */
export function readyTime(order: Order): string {
  const ready = readyMoment(order);
  return ready?.add((5 - (ready.minute() % 5)) % 5, 'minute').format('hh:mma') ?? '';
}

/** "Today" or "Tomorrow" in the restaurant's time zone, or else the date. */
export function readyDay(order: Order, restaurant = order.restaurant): string {
  const ready = readyMoment(order);
  const today = nowAt(restaurant?.utcoffset);
  if (!ready) return '';
  if (isSameDay(ready, today)) return 'Today';
  return isSameDay(ready, today.add(1, 'day')) ? 'Tomorrow' : ready.format('dddd, MMMM Do YYYY');
}

/** The restaurant's instructions, or the brand's if the restaurant has no labels. */
export function handoffInstructions(order: Order): string | null {
  const labels = order.restaurant?.labels;
  if (labels?.length) {
    const fits = (key: string | null) =>
      key?.includes(order.deliverymode) &&
      key.includes('instructions') &&
      (order.isCurbside() || !key.includes('curbside'));
    return labels.find(({ key }) => fits(key))?.value ?? null;
  }
  return CoreEnvironment[INSTRUCTIONS[order.deliverymode]] ?? null;
}

/** The delivery address of a delivery, otherwise the restaurant's. */
export function handoffAddress(order: Order, restaurant = order.restaurant): PostalAddress | null {
  return (order.isDelivery() ? order.deliveryaddress : restaurant) ?? null;
}

/** All ordered lines, available ones first. */
export function orderedLines({ products, unavailableproducts }: Order): BasketProduct[] {
  return [...(products ?? []), ...(unavailableproducts ?? [])];
}

/** The options of a line: "Cheese, Bacon." */
export function optionsSentence({ displayChoices }: BasketProduct): string {
  const names = displayChoices.map(({ name }) => name);
  return names.length ? `${names.join(', ')}.` : '';
}

/** "+ 2 more items", to follow the first item's name; empty if there is only one. */
export function moreItemsLabel({ length }: BasketProduct[]): string {
  const further = length - 1;
  return further > 0 ? `+ ${further} more item${further > 1 ? 's' : ''}` : '';
}

/** Whether the menu hides the line, or it is a donation. */
export function isHiddenLine(line: BasketProduct, restaurant?: Restaurant | null): boolean {
  const product = menuProductOf(line, restaurant?.menu);
  return !!product?.category?.hiddenCategory() || /tarno cares/i.test(line.name);
}

/** Whether the guest may be on the way now, so that sharing the position is useful. */
export function canShareArrival(order: Order, restaurant: Restaurant | null | undefined, isOnPhone: boolean): boolean {
  if (order.status === 'Canceled') return false;
  if (order.inManualFireMode()) return order.status !== 'Completed';
  const ready = readyMoment(order, restaurant);
  if (!isOnPhone || !ready || !order.arrivalstatus || restaurant?.utcoffset == null) return false;
  return isSameDay(ready, nowAt(restaurant.utcoffset)) && order.arrivalstatus.toLowerCase() !== 'delivered';
}

/** The address of a basket's hand-off, in one line. */
export function basketAddress(restaurant: Restaurant, basket: Basket): string {
  if (basket.isPickup()) {
    const { streetaddress, city, state, zip } = restaurant;
    return `${streetaddress} ${city}, ${state} ${zip}`;
  }
  const { streetaddress = '', city = '', zipcode = '' } = basket.deliveryaddress ?? {};
  return `${streetaddress} ${city}, ${zipcode}`;
}

function finalState(order: Order): string {
  if (order.isDineIn()) return 'Completed';
  return order.isDelivery() ? 'Delivered' : 'Picked Up';
}

function readyMoment(order: Order, restaurant: Restaurant | null | undefined = order.restaurant): Dayjs | undefined {
  return zonedTime(order.readytime, restaurant?.utcoffset);
}

function isSameDay(one: Dayjs, other: Dayjs): boolean {
  return one.format('YYYYMMDD') === other.format('YYYYMMDD');
}
