import type { Order } from './order.model';

type Standing = Pick<Order, 'status'>;

/**
 * Whether the kitchen waits until the guest or the app starts the order. Also `true` without a status, because a second
 * start changes nothing, but without a start there is no food.
 */
export function isWaitingForRelease({ status }: Standing): boolean {
  return !status || status.toLowerCase().includes('pending');
}

export function isOver({ status }: Standing): boolean {
  return status === 'Canceled' || status === 'Completed';
}

/** Whether the kitchen has begun, or never will. */
export function isStartedOrOver(order: Standing): boolean {
  return order.status === 'In Progress' || isOver(order);
}
