import { AppStateActions } from '../facade/app-state-actions.service';
import { Order } from '../models/order.model';
import { isOver } from './order-words';

const TRIES = 3;
const PAUSE_MS = 2000;

/**
 * Has the kitchen begin with an order that waits for word, and gives the order as it stands then; nothing when the kitchen could
 * not be told. It is safe to do so again: the kitchen begins once.
 */
export async function releaseOrder(
  actions: Pick<AppStateActions, 'submitManualFire'>,
  order: Order,
): Promise<Order | undefined> {
  for (let attempt = 1; attempt <= TRIES; attempt++) {
    if (attempt > 1) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    const answer = await actions.submitManualFire(order).catch(() => undefined);
    // Refused because it was cancelled elsewhere: then there is nothing to cook.
    if (answer && (answer.success !== false || isOver(answer))) return answer;
  }
  return undefined;
}
