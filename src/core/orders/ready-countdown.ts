import { Order } from '../models/order.model';
import { earliestReadyMoment, waitTimeLabel } from '../shell/wait-time-label';
import { nowAt } from '../util/date';

const MARGIN = 5;

/** Countdown for an ASAP order, such as "7 - 12 minutes". For any other order, its time. */
export function readyCountdown(order: Order, withHandOff: boolean): string {
  if (order.timemode !== 'asap') {
    const handOff = withHandOff ? `scheduled for ${order.isPickup() ? 'pickup' : 'delivery'} ` : '';
    return handOff + waitTimeLabel(order)[1];
  }
  const toGo = earliestReadyMoment(order).diff(nowAt(order.restaurant?.utcoffset), 'minute');
  if (toGo + MARGIN < 1) return order.isPickup() ? 'Ready Now' : 'Complete';
  return `${Math.max(0, toGo)} - ${toGo + MARGIN} minutes`;
}
