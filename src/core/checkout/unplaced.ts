import { RefusalNumber, orderingFailure } from '../util/ordering-failure';

/**
 * Why a submission ended without an order that this page can show. `total`: the guest has not seen yet what she would pay.
 * `sent`: the order exists, only its answer was lost. `unclear`: nobody can tell.
 */
export class Unplaced {
  constructor(readonly reason: 'forms' | 'total' | 'left' | 'sent' | 'unclear') {}
}

export function isStop(failure: unknown, reason: Unplaced['reason']): boolean {
  return failure instanceof Unplaced && failure.reason === reason;
}

/** There is an order, though this page can't show it. */
export function isSent(failure: unknown): boolean {
  return isStop(failure, 'sent') || orderingFailure(failure).num === RefusalNumber.AlreadySent;
}

/** The guest has closed the wallet's sheet. */
export function isCancel(failure: unknown): boolean {
  return failure === 'Payment not completed.' || (failure as { type?: unknown } | null)?.type === 'cancel';
}

/** Nobody has said what went wrong. */
export function isSilent(failure: unknown): boolean {
  return !orderingFailure(failure, '').message;
}
