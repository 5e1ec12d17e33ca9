import { GenericTrackingEvent } from '../../../core/state/event.models';
import { claimRefusal } from '../../../punchh/scan-receipt-page.base';

type Claim = 'receipt_submit' | 'code_submit';

const CATEGORIES: Record<Claim, string> = { receipt_submit: 'receipt', code_submit: 'offer' };

/** Returns the report of an accepted claim, with the earned points or the message. */
export function acceptedClaim(event: Claim, value?: number | string): GenericTrackingEvent {
  const name = event === 'code_submit' ? 'success_message' : 'points_earned';
  const params = value ? { [name]: value } : {};
  return new GenericTrackingEvent({
    event,
    category: CATEGORIES[event],
    action: 'success',
    label: String(value ?? ''),
    params,
  });
}

/** Returns the report of a failed claim. `otherwise` is used if the loyalty program gave no reason. */
export function refusedClaim(event: Claim, failure: unknown, otherwise: string): GenericTrackingEvent {
  const { code, base } = claimRefusal(failure);
  const label = [[code].flat()[0], ...(Array.isArray(base) ? base : [])].join('') || otherwise;
  const params = { error_message: label };
  return new GenericTrackingEvent({ event, category: CATEGORIES[event], action: 'failure', label, params });
}
