import { PunchhRedemption } from '../../../core/models/punchh.model';

/** After its end a code rests this long before there can be a new one: the till may still be busy with it. */
const REST_SECONDS = 60;

/** A code that the till scans for a reward. */
export interface TillCode {
  text: string;
  /** By the clock of this device, in milliseconds. A code without an end has none. */
  endsAt: number;
}

/**
 * The clock of a phone may be wrong. What the program has made just now has its whole time before it, and no code ever has
 * more than that.
 */
export function tillCodeOf(code: PunchhRedemption, { now, isNew = false }: { now: number; isNew?: boolean }): TillCode {
  const [start, end] = [code.created_at, code.expiring_at].map((time) => Date.parse(time ?? ''));
  const latest = now + (end - start);
  const endsAt = isNew ? latest || end : Math.min(end, latest || end);
  return { text: code.redemption_tracking_code, endsAt: endsAt || Infinity };
}

export type CodePhase = 'valid' | 'resting' | 'over';

/** Where a code stands, and for how many seconds it is still good. */
export function countdown({ endsAt }: TillCode, now: number): { phase: CodePhase; seconds: number } {
  // The second that has begun no longer counts: 15 minutes begin at 14:59.
  const seconds = Math.ceil((endsAt - now) / 1000) - 1;
  if (seconds > 0) return { phase: 'valid', seconds };
  return { phase: seconds > -REST_SECONDS ? 'resting' : 'over', seconds: 0 };
}
