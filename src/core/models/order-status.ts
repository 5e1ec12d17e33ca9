import type { Order } from './order.model';

type Standing = Pick<Order, 'status'>;

/** The kitchen has not begun: it waits for word from the guest or from the app. */
export function isHeld({ status }: Standing): boolean {
  return status?.toLowerCase().includes('pending') ?? false;
}

/** Nothing more will happen to it. */
export function isOver({ status }: Standing): boolean {
  return status === 'Canceled' || status === 'Completed';
}

/** Whether the kitchen has begun, or never will. */
export function isSettled(order: Standing): boolean {
  return order.status === 'In Progress' || isOver(order);
}
