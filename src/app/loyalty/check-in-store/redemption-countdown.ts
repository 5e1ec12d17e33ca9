import { PunchhRedemption } from '../../../core/models/punchh.model';

/** How long a new code must wait after the old one has ended, because the till may still use it. */
const REST_SECONDS = 60;

/** A reward's code, which the restaurant's till (cash register) scans. */
export interface TillCode {
  text: string;
  /** Milliseconds by this device's clock; `Infinity` if the code has no end. */
  endsAt: number;
}

/**
 * Corrects the end of a code, because a phone's clock may be wrong: a new code gets its whole time, and no code gets
 * more.
 */
export function tillCodeOf(code: PunchhRedemption, { now, isNew = false }: { now: number; isNew?: boolean }): TillCode {
  const [start, end] = [code.created_at, code.expiring_at].map((time) => Date.parse(time ?? ''));
  const latest = now + (end - start);
  const endsAt = isNew ? latest || end : Math.min(end, latest || end);
  return { text: code.redemption_tracking_code, endsAt: endsAt || Infinity };
}

export type CodePhase = 'valid' | 'resting' | 'over';

/** Returns the state of a code, and the seconds until its end. */
export function countdown({ endsAt }: TillCode, now: number): { phase: CodePhase; seconds: number } {
  // Don't count the second that has begun: 15 minutes start at 14:59.
  const seconds = Math.ceil((endsAt - now) / 1000) - 1;
  if (seconds > 0) return { phase: 'valid', seconds };
  return { phase: seconds > -REST_SECONDS ? 'resting' : 'over', seconds: 0 };
}
