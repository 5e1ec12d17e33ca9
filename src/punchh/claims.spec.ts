/*
 * Plays lost, repeated and refused claims against a fake platform, and checks whether the member's
 * history and offers reveal a success. In `platform.answers`, a number makes the request fail with
 * that status, and 0 means that no response came. Each test first loads the gifts from before the
 * claim, then changes the answers and claims. The helpers turn a failure into its status, so an
 * outcome is either the earned points or a number.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { FakePlatform } from '../core/api/platform-fixture';
import { CoreEnvironment } from '../core/settings/core-environment';
import { appStateReducer } from '../core/state/app-state.reducer';
import { ClaimsService } from './claims.service';

const CLAIM = 'POST /punchh/api2/mobile/checkins/barcode';
const CODE = 'POST /punchh/api2/mobile/coupons';
const OFFERS = 'GET /punchh/api2/mobile/offers';
const HISTORY = 'GET /punchh/api2/mobile/users/account_history';
const receipt = { bar_code: '4021006381025' };
const gain = (points: number, date: string) => ({ event_type: 'Checkin', event_value: `+${points} Zivar`, date });
const bonus = { event_type: 'Bonus', event_value: '+50 Zivar', date: '2026-12-22T12:03:00Z' };
const before = [gain(40, '2026-12-22T12:00:00Z')];
/**
 * The bonus comes first, so a receipt check that ignored the event type would report 50 points
 * instead of 25.
 */
const after = [bonus, gain(25, '2026-12-22T12:02:00Z'), ...before];

async function start(history: unknown) {
  Object.assign(CoreEnvironment, { apiBaseUrl: FakePlatform.BASE, supportsAPIv5: true });
  const platform = new FakePlatform({ [CLAIM]: 0, [HISTORY]: history as object[] });
  TestBed.configureTestingModule({ providers: [platform.providers, provideStore({ appState: appStateReducer })] });
  const claims = TestBed.inject(ClaimsService);
  // With a history of 503 this still resolves, but the gifts stay unknown.
  await claims.preloadGifts('receipts');
  return { platform, claims, claim: () => claims.claimReceipt(receipt).catch(({ status }) => status) };
}

// Only a new "Checkin" event proves a receipt. An empty earlier history is known and can be
// compared; a failed one can't, so the 422 stays although the points are there.
test.each([
  ['its response was lost', 0, before, after, { points_earned: 25 }],
  ['it gave the first points', 0, [], after, { points_earned: 25 }],
  ['the browser sent it twice', 422, before, after, { points_earned: 25 }],
  ['it never arrived, but a bonus was credited', 0, before, [bonus, ...before], 0],
  ['another member has used it', 422, before, before, 422],
  ['the earlier history is unknown', 422, 503, after, 422],
])('after a failure, the history decides whether a receipt was claimed: %s', async (_, status, known, now, outcome) => {
  const { platform, claim } = await start(known);
  Object.assign(platform.answers, { [CLAIM]: status, [HISTORY]: now });
  expect(await claim()).toEqual(outcome);
});

test('a retry is refused because the first attempt succeeded: the points count once', async () => {
  const { platform, claim, claims } = await start(before);
  // The history fails too, so the first attempt stays undecided and the service keeps the code
  // with its earlier gifts.
  platform.answers[HISTORY] = 0;
  expect(await claim()).toBe(0);
  Object.assign(platform.answers, { [HISTORY]: after, [CLAIM]: 422 });
  // The known gifts now include the 25 points. The retry finds them only because it compares with
  // the list saved at the first attempt.
  await claims.preloadGifts('receipts');
  expect(await claim()).toEqual({ points_earned: 25 });
  // The success cleared the saved claim, so nothing is new any more.
  expect(await claim()).toBe(422);
});

test('the points of a lost response are not counted for another receipt', async () => {
  const { platform, claim, claims } = await start(before);
  platform.answers[HISTORY] = 0;
  expect(await claim()).toBe(0);
  Object.assign(platform.answers, { [HISTORY]: after, [CLAIM]: 422 });
  // The other code may not use the saved list, and its refusal must leave that list for the first
  // receipt.
  expect(await claims.claimReceipt({ bar_code: '4021006381099' }).catch(({ status }) => status)).toBe(422);
  expect(await claim()).toEqual({ points_earned: 25 });
});

test.each([
  ['an offer', [{ reward_id: 501 }, { reward_id: 512 }], before, {}],
  ['points', [{ reward_id: 501 }], [bonus, ...before], { points_earned: 50 }],
  ['nothing, but an order gave points', [{ reward_id: 501 }], after.slice(1), 422],
])(
  'after a lost response, new offers and points are the result of a promotion code: %s',
  async (_, offers, history, outcome) => {
    const { platform, claims } = await start(before);
    const claim = () => claims.claimCode('FRIES').catch(({ status }) => status);
    Object.assign(platform.answers, { [CODE]: 0, [OFFERS]: { rewards: [{ reward_id: 501 }] } });
    await claims.preloadGifts('codes');
    // One failed list is enough to leave the gifts unknown, because offers and history are read
    // together.
    platform.answers[OFFERS] = 0;
    expect(await claim()).toBe(0);
    Object.assign(platform.answers, { [CODE]: 422, [OFFERS]: { rewards: offers }, [HISTORY]: history });
    expect(await claim()).toEqual(outcome);
  },
);
