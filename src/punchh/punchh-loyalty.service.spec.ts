/*
 * Tests how the loyalty service loads points, builds the wallet and buys rewards, with a fake
 * platform and a real store. `start` merges a test's answers over defaults, and a test can replace
 * an answer later through `platform.answers` to imitate a change on the server. The checks cover
 * the returned values, the state and the requests, including what happens when a load fails or the
 * session ends midway.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { FakeAnswer, FakePlatform } from '../core/api/platform-fixture';
import { ResponseCache } from '../core/api/response-cache.service';
import { PunchhBalance, PunchhRedeemable, PunchhWalletRedeemable } from '../core/models/punchh.model';
import { GorvelSSOProvider } from '../core/providers/sso-provider';
import { CoreEnvironment } from '../core/settings/core-environment';
import { AppStateSelectors } from '../core/state/app-state-selectors.service';
import { rootReducers } from '../core/state/root.reducers';
import { PunchhLoyaltyService } from './punchh-loyalty.service';

const BALANCE = 'GET /punchh/api2/mobile/users/balance';
const OFFERS = 'GET /punchh/api2/mobile/offers';
const ann = { firstName: 'Ann', qrCode: 'M-0001' };
const balance = (points: number) => ({ account_balance: { redeemable_points: points, lifetime_points: 900 } });
const fries = {
  redeemable_id: 9,
  name: 'Free Fries',
  redeemable_image_url: 'fries.webp',
  points_required_to_redeem: 40,
};

function start(answers: Record<string, FakeAnswer>) {
  // The test's own answers are spread last and replace the defaults of the same key.
  const platform = new FakePlatform({ 'GET /punchh/rewards': [fries], [OFFERS]: { rewards: [] }, ...answers });
  // `checkProfileInstance` says no, so the service takes the member itself instead of looking for
  // a `loyaltyProfile` in it.
  const sso = { getUser: async () => ann, checkProfileInstance: () => false };
  const providers = [platform.providers, provideStore(rootReducers)];
  TestBed.configureTestingModule({ providers: [...providers, { provide: GorvelSSOProvider, useValue: sso }] });
  const state = TestBed.inject(AppStateSelectors).now;
  return { platform, state, store: TestBed.inject(Store), loyalty: TestBed.inject(PunchhLoyaltyService) };
}

// The settings object is shared between tests, so it is set again before each.
beforeEach(() => Object.assign(CoreEnvironment, { apiBaseUrl: FakePlatform.BASE, supportsAPIv5: true }));
test('loading a profile updates the points, and a failed balance keeps them', async () => {
  const { platform, state, loyalty } = start({ [BALANCE]: 503 });
  await loyalty.getLoyaltyProfile(ann);
  expect(state()).toMatchObject({ punchhUser: { first_name: 'Ann' } });
  // After a failed first load no balance is known, so no points are dispatched, not even zeros.
  expect(state().loyaltyPoints, 'the points before they are loaded').toBeUndefined();

  platform.answers[BALANCE] = balance(120);
  // Without a user argument the member comes from the stub's `getUser`.
  await loyalty.getLoyaltyProfile();
  platform.answers[BALANCE] = 503;
  // This request fails too, so the 120 points come from the balance already in the state.
  const profile = await loyalty.getLoyaltyProfile(ann, '0');
  expect(profile.balance?.account_balance?.redeemable_points).toBe(120);
  expect(state()).toMatchObject({ punchhUser: profile, loyaltyPoints: { currentPoints: 120, lifetimePoints: 900 } });
  // The default lifetime is 300. A lifetime of `'0'` clears the cached balances instead.
  expect(platform.sent.map(({ marks }) => marks)).toEqual([
    ...['ttl=300 key=punchh-balances', 'ttl=300 key=punchh-balances', 'key=punchh-balances clear=1'],
  ]);
});

test('a response after the sign-out is not stored', async () => {
  // Clearing the response cache while the request is running stands for the sign-out. The load
  // still resolves, but its result is dropped.
  const { state, loyalty } = start({ [BALANCE]: () => (TestBed.inject(ResponseCache).clear(), balance(120)) });
  await loyalty.getLoyaltyProfile(ann);
  expect(state()).not.toHaveProperty('punchhUser');
  expect(state()).not.toHaveProperty('loyaltyPoints');
});

test('the wallet shows each reward once, with its picture', async () => {
  const code = (redemption_tracking_code: string, redeemable_id: number) => ({
    redemption_tracking_code,
    redeemable_id,
  });
  const { platform, state, store, loyalty } = start({
    [OFFERS]: {
      rewards: [{ reward_id: 7 }, { reward_id: 8, reward_image_url: 'cone.webp', redemption_details: code('R2', 5) }],
    },
  });
  // Without a balance in the state the wallet is empty, and the service sends no request.
  expect(await loyalty.getLoyaltyRewards()).toEqual([]);
  expect(platform.sent).toEqual([]);

  // R1 and R2 are codes for the same reward 5, and reward 7 is both held and offered, so both
  // kinds of duplicate occur.
  const held = { active_redemptions: [code('R1', 5), code('R2', 5), code('R3', 9)], rewards: [{ reward_id: 7 }] };
  store.dispatch({ type: 'PUNCHH_USER', payload: { balance: new PunchhBalance(held) } });
  await loyalty.getWalletRewards();
  // Reversing the codes gives R3, R2, R1, and R1 is dropped as the older code of reward 5. R3
  // takes its picture from the reward on sale, R2 from offer 8, whose details carry the same code.
  // Reward 7 isn't a code, so it gets no picture.
  expect(state().walletRewards?.map((entry) => [entry.getId(), entry.getImageUri()])).toEqual([
    ['R3', 'fries.webp'],
    ['R2', 'cone.webp'],
    [7, undefined],
    [8, 'cone.webp'],
  ]);
  // Pictures go on copies. The code R3 held in the state must stay as it was.
  expect(state().punchhUser?.balance?.active_redemptions?.[2]).not.toHaveProperty('redemption_image_url');
});

test('`null` instead of a list counts as an empty list', async () => {
  // A whole answer can be null, or a list inside an answer. Both must end as empty lists.
  const { state, loyalty } = start({
    'GET /punchh/rewards': () => null,
    'GET /punchh/api2/mobile/users/account_history': () => null,
    'GET /punchh/api2/mobile/challenges': { challenges: null },
  });
  await loyalty.getPurchasableRewards();
  expect(state().purchasableRewards).toEqual([]);
  expect(await loyalty.getLoyaltyHistory()).toEqual([]);
  expect(await loyalty.fetchPunchhChallenges()).toEqual([]);
});

// The kind of reward decides the request body: one on sale is sent by `redeemable_id` as a number,
// one from the wallet by `reward_id` as a string.
test.each([
  ['a reward on sale', new PunchhRedeemable(fries), { redeemable_id: 9 }],
  ['an offer of the wallet', new PunchhWalletRedeemable({ ...fries, redeemable_id: 7 }), { reward_id: '7' }],
])('buying %s resolves with the response, and reloads the points afterwards', async (_name, reward, body) => {
  const { platform, state, loyalty } = start({
    [BALANCE]: balance(120),
    'POST /punchh/reward': { redemption_tracking_code: 'R-1', redemption_image_url: 'other.webp' },
  });
  await loyalty.getLoyaltyProfile(ann);
  platform.answers[BALANCE] = balance(80);
  // The wallet reload now fails, which must not affect the purchase or the points loaded before
  // it.
  platform.answers[OFFERS] = 500;
  const redemption = await loyalty.purchaseReward(reward);
  // The picture comes from the purchased reward, not from the `other.webp` in the answer.
  expect([redemption.getBarcode(), redemption.getImageUri()]).toEqual(['R-1', 'fries.webp']);
  expect(platform.sent[1]).toMatchObject({ body, marks: expect.stringContaining('punchh-balances') });
  // The reload isn't awaited by the purchase, so the test has to wait until 80 replaces 120.
  await vi.waitFor(() => expect(state().loyaltyPoints?.currentPoints).toBe(80));
});

test('a refused purchase fails and reloads nothing', async () => {
  const { platform, loyalty } = start({ 'POST /punchh/reward': 422 });
  await expect(loyalty.purchaseReward(new PunchhRedeemable(fries))).rejects.toMatchObject({ status: 422 });
  // The purchase is the only request, because the reload starts after a successful answer.
  expect(platform.sent).toHaveLength(1);
});
