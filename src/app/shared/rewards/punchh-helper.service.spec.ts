/*
 * Runs the real helper service against a stubbed API and a facade whose reward actions are
 * replaced. `start` builds both from plain lists, so that each test states only the offers,
 * rewards and codes it needs. The tests cover grouping, lookup by id, redemption and the rules on
 * where the program is available.
 */
import { TestBed } from '@angular/core/testing';
import { facadeWith, member, restaurant } from '../../../core/facade/facade-fixture';
import { PunchhBalance, PunchhRedeemable, PunchhReward } from '../../../core/models/punchh.model';
import { PunchhApiService } from '../../../punchh/punchh-api.service';
import { PunchhHelperService } from './punchh-helper.service';

const reward = (redeemable_id: number, points_required_to_redeem?: number | null) =>
  new PunchhRedeemable({ redeemable_id, points_required_to_redeem });
const offer = (reward_id: number, data: object = {}) => new PunchhReward({ reward_id, ...data });

/**
 * The defaults are empty lists, so a test without arguments gets a member with no offers, rewards
 * or codes.
 */
function start({ offers = [] as PunchhReward[], rewards = [] as PunchhRedeemable[], codes = [] as object[] } = {}) {
  const api = {
    getPunchhUserOffers: async () => offers,
    // The balance is built anew at each call, so codes that a test adds to its array later show up
    // in the next request.
    getPunchhBalance: async () => new PunchhBalance({ active_redemptions: codes }),
  };
  // Has to come before `TestBed.inject`, because providers can't be changed once the injector
  // exists.
  TestBed.configureTestingModule({ providers: [{ provide: PunchhApiService, useValue: api }] });
  const bought: unknown[] = [];
  const facade = facadeWith({
    getPurchasableRewards: { payload: rewards },
    // Records what the helper passes on, so that a test can check the redeemable made from an
    // offer.
    purchaseReward: (wanted: unknown) => bought.push(wanted),
  });
  return { ...facade, bought, helper: TestBed.inject(PunchhHelperService) };
}

// The tab for 300 comes first because that price is met first, not because of its size. Offer 8
// ends before offer 7; offers 4 and 9 have no date, so they come last, ordered by id.
test('groups rewards by price, sorts offers by expiration date, and ignores rewards without a price', async () => {
  const { helper } = start({
    rewards: [reward(1, 300), reward(2, 150), reward(3), reward(4, null), reward(5, 300)],
    offers: [
      offer(9),
      offer(7, { expiring_at_tz: '2026-05-03T12:00:00Z' }),
      offer(4),
      offer(8, { expiring_at_tz: '2026-05-01T12:00:00Z' }),
    ],
  });
  const groups = await helper.createGroups();
  expect(
    groups.map(({ selected, header, associatedRewards }) => [
      selected,
      header,
      ...associatedRewards.map((entry) => (entry instanceof PunchhReward ? entry.reward_id : entry.redeemable_id)),
    ]),
  ).toEqual([
    [true, '300', 1, 5],
    [false, '150', 2],
    [false, 'Offers', 8, 7, 4, 9],
  ]);
});

test('finds an offer by either of its ids, and prefers it to a reward on sale', async () => {
  // The offer shares the id 601 with a reward on sale. Offers are searched first, so "601" has to
  // return the offer.
  const { helper } = start({
    rewards: [reward(601, 150), reward(301, 150)],
    offers: [offer(501, { redeemable_id: 601 })],
  });
  // The text "undefined" must find nothing: rewards have no `reward_id`, and a plain
  // `String(undefined)` would match it.
  const found = await Promise.all(['501', '601', '301', 'undefined'].map((id) => helper.getRewardById(id)));
  expect(found.map((entry) => entry?.redeemable_id)).toEqual([601, 601, 301, undefined]);
  expect(found[1]).toBeInstanceOf(PunchhReward);
});

test('redeems an offer with its own id, and finds a paid code again', async () => {
  const codes = [
    { redeemable_id: 303, redemption_tracking_code: 'R-1' },
    { redeemable_id: 303, redemption_tracking_code: 'R-2' },
    { redeemable_id: 399, redemption_tracking_code: 'R-3' },
  ];
  const { helper, bought } = start({ codes });
  // The expected id is 501, the `reward_id`, and not the offer's `redeemable_id` 601. The picture
  // moves to `redeemable_image_url`.
  await helper.getActiveRedemption(offer(501, { redeemable_id: 601, reward_image_url: 'fries.webp' }));
  await helper.getActiveRedemption(reward(301, 150));
  expect(bought).toMatchObject([
    { redeemable_id: 501, redeemable_image_url: 'fries.webp' },
    { redeemable_id: 301, points_required_to_redeem: 150 },
  ]);
  // Two codes belong to reward 303. The last in the list wins, so R-2 is returned and not R-1.
  expect((await helper.getUnusedCode(reward(303)))?.getBarcode()).toBe('R-2');
  expect(await helper.getUnusedCode(reward(301))).toBeUndefined();
});

test('returns the paid reward with the newest code, or else the offer with the newest one', async () => {
  const codeOf = (created_at: string) => ({ redemption_details: { redemption_tracking_code: 'R-0', created_at } });
  // Offer 503 has no code, so it can't be returned. Of the other two, 502 has the later
  // `created_at`.
  const offers = [offer(501, codeOf('2026-05-01T12:00:00Z')), offer(502, codeOf('2026-05-02T12:00:00Z')), offer(503)];
  // No reward on sale has the id 602, so this code leads to no paid reward and the helper falls
  // back to the offers.
  const codes = [{ redeemable_id: 602, redemption_tracking_code: 'R-0' }];
  const { helper } = start({ offers, codes, rewards: [reward(301, 150), reward(303, 300)] });
  expect(await helper.getExistingReward()).toMatchObject({ reward_id: 502 });
  // Now both codes match a reward on sale. The one added last decides, so 303 is expected, and it
  // takes precedence over offer 502.
  codes.push({ redeemable_id: 301, redemption_tracking_code: 'R-1' });
  codes.push({ redeemable_id: 303, redemption_tracking_code: 'R-2' });
  expect(await helper.getExistingReward()).toMatchObject({ redeemable_id: 303 });
});

// The values in `open` follow the order of `answers`. For a member who orders elsewhere, only the
// second is `false`, because it alone checks the member's restaurant.
test.each([
  { who: 'a member here', member: '45402', store: '45402', open: [true, true, true, true] },
  { who: 'a member who orders elsewhere', member: '45402', store: '60601', open: [true, false, true, true] },
  { who: 'a member from elsewhere', member: '60601', store: '45402', open: [false, false, false, true] },
  { who: 'a guest who orders elsewhere', store: '60601', open: [true, true, true, false] },
  { who: 'a guest without a restaurant', open: [true, true, true, true] },
])('where the program is available for $who', ({ member: zipCode, store, open }) => {
  const { helper, dispatch } = start();
  dispatch('QUALIFYING_LOYALTY_ZIPCODES', ['45402']);
  if (zipCode) dispatch('AUTHENTICATE', member({ zipCode }));
  if (store) dispatch('SET_LOCATION', restaurant(101, { zip: store }));
  // A function, so that the same four checks can run again after the list of zip codes changes.
  const answers = () => [
    helper.inPilot(),
    helper.isUserEligibleForRewardsProgram(),
    helper.isUserEligibleForRewardsProgram(false),
    helper.isStoreOfGuestEligibleForRewardsProgram(),
  ];
  expect(answers()).toEqual(open);
  // Without a list, the program is available everywhere.
  dispatch('QUALIFYING_LOYALTY_ZIPCODES', null);
  expect(answers()).toEqual([true, true, true, true]);
});
