/*
 * Checks the phases of a code's countdown and the correction for a wrong clock. Times are offsets
 * from `made`, so the results don't depend on the real clock.
 */
import { PunchhRedemption } from '../../../core/models/punchh.model';
import { countdown, tillCodeOf } from './redemption-countdown';

const minutes = (count: number) => count * 60_000;
const made = Date.parse('2026-05-01T12:00:00Z');
const code = new PunchhRedemption({
  redemption_tracking_code: 'R-1',
  created_at: '2026-05-01T12:00:00Z',
  expiring_at: '2026-05-01T12:15:00Z',
});

describe('the countdown of a code', () => {
  // At the end, the count is -1, which is still within the 60 seconds of rest. A minute later it
  // is -61, so the code is over.
  it.each([
    ['just made', 0, 'valid', 899],
    ['after a while', minutes(5), 'valid', 599],
    ['at its end', minutes(15), 'resting', 0],
    ['a minute later', minutes(16), 'over', 0],
  ])('%s', (_, later, phase, seconds) => {
    expect(countdown(tillCodeOf(code, { now: made }), made + later)).toEqual({ phase, seconds });
  });

  it.each([
    ['a new code on a phone whose clock is ahead', minutes(60), true, 899],
    ['an older code on a phone whose clock is behind', -minutes(60), false, 899],
  ])('corrects the time for %s', (_, wrong, isNew, seconds) => {
    // With the clock an hour behind, the older code would seem to have 75 minutes left. It is cut
    // to its own length of 15 minutes, hence 899.
    const now = made + wrong;
    expect(countdown(tillCodeOf(code, { now, isNew }), now).seconds).toBe(seconds);
  });

  it('a code without an end never expires', () => {
    const endless = tillCodeOf(new PunchhRedemption({ redemption_tracking_code: 'R-1' }), { now: made });
    expect(countdown(endless, made).phase).toBe('valid');
  });
});
