/*
 * Tests how the bag page applies, removes and refuses rewards, driving the page class without its
 * template against a simulated facade. One helper builds a visit: it fakes the page's services,
 * fills the state, runs the page's entry hooks and returns the facade with probes for requests,
 * alerts and spies. The tests then tap an offer, dispatch a new basket or open the bag with an
 * offer in the URL, and compare the requests sent, the toast and the alerts. Much of this work
 * goes on after the helper returns, so many tests poll until a result appears.
 */
import { Location } from '@angular/common';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router, convertToParamMap } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER } from 'rxjs';
import { MemberSession } from '../../../core/api/member-session.service';
import { BagService } from '../../../core/bag/bag.service';
import { TipService } from '../../../core/bag/tip.service';
import {
  Answers,
  basketAt,
  facadeWith,
  member,
  offline,
  refusal,
  restaurant,
} from '../../../core/facade/facade-fixture';
import { SharedComponentService } from '../../../core/handoff/shared-component.service';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Basket } from '../../../core/models/basket.model';
import { OloReward } from '../../../core/models/olo-reward.model';
import { PunchhRedeemable, PunchhReward } from '../../../core/models/punchh.model';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { OnDemand } from '../../../core/shell/on-demand.service';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { PendingOfferService } from '../pending-offer.service';
import { DisruptiveUpsellService } from '../upsell/disruptive-upsell.service';
import { CustomBagComponent } from './custom-bag.component';
import { OfferService } from './offer.service';
import { rewardTabs } from './reward-tabs';

/**
 * The empty template lets the tests create the page and run its class logic without rendering the
 * markup of the bag.
 */
@Component({ template: '' })
class BagPage extends CustomBagComponent {}

/**
 * The id of the loyalty record goes into `externalreference`, while `rewardid` is 9000 higher. For
 * 501 these are '501' and 9501, so code that looks up an offer by the wrong field finds nothing.
 */
const accepted = (id: number, data: object = {}) =>
  new OloReward({
    rewardid: 9000 + id,
    reference: `r${id}`,
    externalreference: `${id}`,
    label: `Reward ${id}`,
    ...data,
  });
const fries = accepted(301);
const offer = accepted(501);
/**
 * The reward 501 deliberately shares `redeemable_id` 301 with the entry of the price group. A
 * match on the wrong id would put the fries into the offers tab. The `meta_data` of 502 isn't
 * JSON, and that reward must still get its place in the tab.
 */
const groups = [
  { selected: true, header: '150', associatedRewards: [new PunchhRedeemable({ redeemable_id: 301 })] },
  {
    selected: false,
    header: 'Offers',
    associatedRewards: [
      new PunchhReward({ reward_id: 501, redeemable_id: 301, meta_data: '{"key":"freex","keyword":"free-fries"}' }),
      new PunchhReward({ reward_id: 502, redeemable_id: 602, meta_data: 'no record' }),
    ],
  },
];

test('the tabs contain each reward that the bag accepts, as often as it can be used', () => {
  // Three available uses must become three entries in the tab, whereas 301 and 501, which state no
  // quantity, get one entry each.
  const plenty = accepted(502, { quantityavailable: 3 });
  const [price, offers] = rewardTabs(groups, [fries, offer, plenty]);
  expect(price.associatedRewards.map(({ label }) => label)).toEqual(['Reward 301']);
  expect(offers.associatedRewards.map(({ label }) => label)).toEqual(['Reward 501', ...Array(3).fill('Reward 502')]);
  // The accepted reward has no keyword of its own. It comes from the JSON text in the group's
  // record, and the search for an offer by keyword depends on it.
  expect(offers.associatedRewards[0].meta_data?.keyword).toBe('free-fries');
  // The state's own record is unchanged.
  expect(offer.meta_data).toBeUndefined();
  // Without an accepted offer the second group disappears instead of staying as an empty tab. The
  // `redeemable_id` 301 of reward 501 doesn't keep it alive.
  expect(rewardTabs(groups, [fries])).toHaveLength(1);
});

interface Visit {
  /**
   * Fields that replace those of the default basket, which is a dine-in order with one line and a
   * subtotal of 9.
   */
  bag?: object;
  /**
   * Replies that replace the default ones of the facade, for example a refusal or a lost
   * connection.
   */
  answers?: Answers;
  path?: Record<string, string>;
  query?: Record<string, string>;
  /** Whether the bag contains the items that the offer needs. */
  isPrepared?: boolean;
  /**
   * A guest isn't authenticated, and `enter` then returns without waiting for the rewards.
   */
  isGuest?: boolean;
  /** Items that the member has chosen for the offer. */
  itemsGot?: BasketProduct[];
}

/**
 * Opens the bag as the visit describes. For a member it resolves once the tabs are set, but a
 * pending offer may still be in progress then, so tests with a URL have to wait for its outcome
 * themselves.
 */
async function enter(visit: Visit = {}) {
  const { bag = {}, answers = {}, path = {}, query = {}, isPrepared = true, isGuest = false, itemsGot = [] } = visit;
  const basket = (data: object = {}) =>
    basketAt(101, {
      restaurant: restaurant(101),
      products: [{ id: 1, quantity: 1 }],
      deliverymode: 'dinein',
      subtotal: 9,
      ...bag,
      ...data,
    });
  const proceedProductByOffer = vi.fn(async () => isPrepared);
  const replaceState = vi.fn();
  const use = (provide: unknown, useValue: object) => ({ provide, useValue });
  // Real param maps are needed because the code under test calls `get` and `has` on them to
  // recognise an offer in the address.
  const snapshot = { data: {}, paramMap: convertToParamMap(path), queryParamMap: convertToParamMap(query) };
  const helper = {
    createGroups: async () => groups,
    isUserEligibleForRewardsProgram: () => true,
    isStoreOfGuestEligibleForRewardsProgram: () => true,
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      use(Router, {
        url: '/order/my-bag',
        currentNavigation: () => null,
        navigate: async () => true,
        navigateByUrl: async () => true,
      }),
      use(Location, { replaceState }),
      use(ActivatedRoute, { snapshot }),
      use(NativeShellService, { keyboardOpen: NEVER }),
      use(TipService, { watchBasket: () => undefined }),
      use(BagService, { getMenuProduct: () => null }),
      use(SharedComponentService, {}),
      use(OrderFlowService, { checkRewardValidity: async () => false }),
      use(DisruptiveUpsellService, { showModal: async () => ({}) }),
      use(PunchhHelperService, helper),
      use(OfferService, { proceedProductByOffer, linesAddedFor: () => itemsGot, addRemainingItems: async () => true }),
    ],
  });
  // Replies with a copy of the current basket in which exactly these rewards are applied. Applying
  // therefore replaces the list, and removing empties it.
  const withRewards = (appliedrewards: OloReward[]) => (now: Basket) => new Basket({ ...now, appliedrewards });
  const facade = facadeWith(
    {
      // A function, because `facade` isn't assigned yet while this object is built. It also makes
      // each reply reflect the basket at the time of the request.
      getBasket: () => facade.now().basket,
      applyRewards: withRewards([offer]),
      removeReward: withRewards([]),
      // Returning the basket unchanged means that validation succeeds. Tests of a refusal after
      // applying override this reply.
      validate: () => facade.now().basket,
      qualifyingRewards: [fries, offer],
      ...answers,
    },
    { disableValidationOnDiscounts: true },
  );
  // The member and the basket must be in the state before the page is created, so that the visit
  // starts with both.
  if (!isGuest) facade.dispatch('AUTHENTICATE', member());
  facade.dispatch('SET_BASKET', basket());
  const page = TestBed.createComponent(BagPage).componentInstance;
  // No router outlet is present to fire Ionic's lifecycle hooks, so they are called here, in the
  // order in which Ionic calls them.
  page.ionViewWillEnter();
  page.ionViewDidEnter();
  // Until the tabs are defined, no pending offer is tried. A failed load also ends this wait,
  // because it sets an empty list.
  if (!isGuest) await vi.waitFor(() => expect(page.rewards.tabs()).toBeDefined());
  // Keeps just the requests that change a discount, in the order sent, so that loading and
  // validating don't disturb the comparisons.
  const changes = () => facade.sent.filter((name) => /^(applyRewards|removeReward|removeCoupon)$/.test(name));
  const told = () => facade.alerts().map(({ description }) => description?.join());
  return { ...facade, page, changes, told, proceedProductByOffer, replaceState };
}

// The spy on `OnDemand.prototype` would otherwise outlive its test, because resetting the test bed
// doesn't restore prototypes.
afterEach(() => vi.restoreAllMocks());

describe('a tap on an offer', () => {
  test('applies the offer once and shows a message; another tap removes the offer', async () => {
    const { page, changes, told } = await enter();
    // Both taps start before either finishes. The first sets `isChanging` synchronously, so the
    // second returns without a request.
    await Promise.all([page.rewards.onSelectReward(offer), page.rewards.onSelectReward(offer)]);
    expect([changes(), page.rewards.showRewardsToast()]).toEqual([['applyRewards'], true]);
    // The basket now contains the offer, so the same call takes the other branch. `change` closes
    // the toast before the removal starts.
    await page.rewards.onSelectReward(offer);
    expect([changes(), page.rewards.showRewardsToast(), told()]).toEqual([['applyRewards', 'removeReward'], false, []]);
  });

  test.each([
    ['a coupon', { coupon: { couponcode: 'SAVE5' } }, /apply_reward/],
    ['another reward', { appliedrewards: [fries] }, /remove_reward/],
  ])('changes nothing while the bag has %s', async (_, bag, reason) => {
    const { page, changes, told, proceedProductByOffer } = await enter({ bag });
    await page.rewards.onSelectReward(offer);
    expect([changes(), told()]).toEqual([[], [expect.stringMatching(reason)]]);
    // The offer's items aren't added at full price, either.
    expect(proceedProductByOffer).not.toHaveBeenCalled();
  });

  test.each([
    ['is refused', { applyRewards: refusal(208) }],
    ['is refused with a custom reason', { applyRewards: refusal(200) }],
    ['fails on the platform', { applyRewards: refusal(202, 'No.', 500) }],
    ['is refused after it was applied', { validate: refusal(200, 'This offer needs more items.') }],
    ['is not applied, without an error', { applyRewards: (bag: Basket) => bag }],
  ])('removes the items that were added for the offer if it %s', async (_, refusing) => {
    // `facade` is declared on the next statement. That works because the function runs only when
    // an item is deleted, after the assignment.
    const answers = { ...refusing, deleteFromBasket: () => facade.now().basket };
    const { page, proceedProductByOffer, told, ...facade } = await enter({ answers });
    const own = facade.now().basket!;
    proceedProductByOffer.mockImplementation(async () => {
      facade.dispatch('SET_BASKET', new Basket({ ...own, products: [...own.products, new BasketProduct({ id: 2 })] }));
      return true;
    });
    const removed = vi.spyOn(facade.actions, 'deleteFromBasket');
    await page.rewards.onSelectReward(offer);
    expect(removed.mock.calls).toEqual([[expect.objectContaining({ id: 2 })]]);
    expect([page.rewards.showRewardsToast(), told().length]).toEqual([false, 1]);
  });

  test('shows the price of added items that could not be removed because the connection was lost', async () => {
    // Deleting Cola succeeds and deleting Fries fails. The alert must therefore name $2.99 for
    // Fries, the one added item still in the bag, and not the $1.99 for Cola.
    const deleteFromBasket = (basket: Basket, { id }: BasketProduct) =>
      id === 2 ? new Basket({ ...basket, products: basket.products.filter((line) => line.id !== id) }) : offline();
    const { page, proceedProductByOffer, told, ...facade } = await enter({
      answers: { applyRewards: offline(), deleteFromBasket },
    });
    const own = facade.now().basket!;
    const items = [
      new BasketProduct({ id: 2, name: 'Cola', totalcost: 1.99 }),
      new BasketProduct({ id: 3, name: 'Fries', totalcost: 2.99 }),
    ];
    proceedProductByOffer.mockImplementation(async () => {
      facade.dispatch('SET_BASKET', new Basket({ ...own, products: [...own.products, ...items] }));
      return true;
    });
    await page.rewards.onSelectReward(offer);
    expect(told()).toEqual([expect.stringContaining('you pay $2.99 for Fries')]);
  });

  test('does not apply the offer before its items are in the bag', async () => {
    const { page, changes } = await enter({ isPrepared: false });
    await page.rewards.onSelectReward(offer);
    expect([changes(), page.rewards.showRewardsToast()]).toEqual([[], false]);
  });

  // The columns after the replies are the expected requests, whether the toast shows, and the
  // number of alerts. A failed validation removes the offer only in the third row. In the last row
  // nothing was applied, so there is nothing to remove.
  test.each([
    ['keeps the offer although the kitchen is full', { validate: refusal(210) }, ['applyRewards'], true, 0],
    [
      'keeps the offer if the order is too small for a delivery',
      { validate: refusal(200, 'Only orders above $10.00') },
      ['applyRewards'],
      true,
      0,
    ],
    ['removes the offer if it is not valid', { validate: refusal(216) }, ['applyRewards', 'removeReward'], false, 1],
    ['shows an alert if the offer is refused', { applyRewards: refusal(216) }, ['applyRewards'], false, 1],
  ])('%s', async (_, answers, sent, isToasted, alerts) => {
    const { page, changes, told } = await enter({ answers });
    await page.rewards.onSelectReward(offer);
    expect([changes(), page.rewards.showRewardsToast(), told().length]).toEqual([sent, isToasted, alerts]);
  });
});

test('an offer in an empty bag is applied after the first item', async () => {
  const { page, changes, dispatch, now } = await enter({ bag: { products: [], subtotal: 0 } });
  // Makes the offer pending without a tap, as the loaded page has no offer in its URL.
  TestBed.inject(PendingOfferService).markAttempt('501');
  // Another restaurant's empty basket doesn't end the offer.
  dispatch('SET_BASKET', new Basket({ ...now().basket!, id: 'other' }));
  expect(changes()).toEqual([]);
  // Copies the current basket, so its id is still 'other'. Lines and subtotal change together,
  // because a subtotal without lines counts as a basket that isn't read yet.
  dispatch('SET_BASKET', new Basket({ ...now().basket!, products: [new BasketProduct({ id: 1 })], subtotal: 9 }));
  await vi.waitFor(() => expect(page.rewards.showRewardsToast()).toBe(true));
  expect(changes()).toEqual(['applyRewards']);
});

// Both bags have no lines, and the subtotal decides. With 0 the bag is really empty and its reward
// is removed as soon as the tabs are shown. With 9 it counts as filled, so the reward must stay
// until the lines arrive.
test.each([
  ['an emptied bag', 0, ['removeReward']],
  ['a stored bag whose lines are not loaded yet', 9, []],
])('requests for a reward in %s, subtotal %s: %j', async (_, subtotal, expected) => {
  const { changes } = await enter({ bag: { products: [], subtotal, appliedrewards: [offer] } });
  expect(changes()).toEqual(expected);
});

describe('a URL with an offer', () => {
  const path = { offerId: '501' };

  // The last column counts the calls that get the offer's items. With the id in the path, the
  // member is taken to have chosen them already, so 501 is applied directly. The two query forms
  // go through that step first.
  test.each([
    ['as a part of the path', { path }, 0],
    ['as the rewards page opens it', { query: { rewardFlowId: '501' } }, 1],
    ['by its keyword', { query: { offerParam: 'free-fries' } }, 1],
  ])('applies the offer, and is replaced: %s', async (_, address, questions) => {
    const { page, changes, replaceState, proceedProductByOffer } = await enter(address);
    await vi.waitFor(() => expect(page.rewards.showRewardsToast()).toBe(true));
    expect(changes()).toEqual(['applyRewards']);
    expect(proceedProductByOffer).toHaveBeenCalledTimes(questions);
    expect(replaceState).toHaveBeenCalledExactlyOnceWith('/order/my-bag');
  });

  test('keeps the offer for a guest who signs in on another page, but not for the next member', async () => {
    const { page, dispatch } = await enter({ query: { offerParam: 'free-fries' }, isGuest: true });
    page.ionViewWillLeave();
    // Signs in as the given member and returns the offer that would be applied for them. The calls
    // below run in order, so Ann claims the guest's offer before Eve signs in and gets `null`.
    const due = (userguid: string) => {
      dispatch('AUTHENTICATE', member({ userguid }));
      return TestBed.inject(PendingOfferService).offerToApply();
    };
    expect([due('ann'), due('eve')]).toEqual([expect.objectContaining({ keyword: 'free-fries' }), null]);
  });

  // A tap on an applied reward removes it, so opening a link must not act like a tap.
  test('does not remove an offer that is already applied', async () => {
    const { page, changes, replaceState } = await enter({ path, bag: { appliedrewards: [offer] } });
    await vi.waitFor(() => expect(replaceState).toHaveBeenCalled());
    expect([changes(), page.rewards.showRewardsToast()]).toEqual([[], false]);
  });

  // The path suggests that the items are chosen, so the offer is tried first. Its refusal then
  // leads to the step that gets the items, without an alert.
  test('adds the items that are missing after an old link', async () => {
    const { proceedProductByOffer, told } = await enter({
      path,
      isPrepared: false,
      answers: { applyRewards: refusal(208) },
    });
    await vi.waitFor(() => expect(proceedProductByOffer).toHaveBeenCalled());
    expect(told()).toEqual([]);
  });

  test.each([
    ['are removed', true, 1],
    ['stay', false, 0],
  ])('after a refusal, the items chosen for the offer %s as the guest decides', async (_, isUnwanted, removals) => {
    const itemsGot = [new BasketProduct({ id: 1, name: 'Tender Plate', totalcost: 9.49 })];
    const { actions, told, answer } = await enter({ path, itemsGot, answers: { applyRewards: refusal(216) } });
    // Replaces the deletion before the question is answered, so the calls can be counted without
    // changing the basket.
    const removed = vi.spyOn(actions, 'deleteFromBasket').mockResolvedValue(undefined as never);
    await vi.waitFor(() => expect(told()).toEqual([expect.stringContaining('you pay $9.49 for Tender Plate')]));
    answer(isUnwanted);
    await vi.waitFor(() => expect(removed).toHaveBeenCalledTimes(removals));
  });

  test('shows an alert if the offer is unknown', async () => {
    // No reward has the id 7 although the list has loaded, so this is a final refusal and not a
    // reason to try again later.
    const { changes, told } = await enter({ path: { offerId: '7' } });
    await vi.waitFor(() => expect(told()).toEqual([expect.stringMatching(/not applied/)]));
    expect(changes()).toEqual([]);
  });

  test('shows no alert if the member signs out before the code is loaded', async () => {
    // Ends the session in the middle of the download. The spy sits on the prototype because the
    // page gets its instance inside `enter`. Offer 7 would normally cause an alert, so silence
    // shows that the sign-out stopped the work.
    const fetch = vi.spyOn(OnDemand.prototype, 'fetch').mockImplementation(async (load) => {
      TestBed.inject(MemberSession).end();
      return load();
    });
    const { page, told } = await enter({ path: { offerId: '7' } });
    // An empty list of alerts proves nothing before the work is done, so this waits for the one
    // download and for the end of the change.
    await vi.waitFor(() => expect([fetch.mock.calls.length, page.rewards.isBusy()]).toEqual([1, false]));
    expect(told()).toEqual([]);
  });

  test('keeps the offer for a retry if the member’s rewards fail to load', async () => {
    const { told } = await enter({ path, answers: { qualifyingRewards: offline() } });
    await vi.waitFor(() => expect(told()).toEqual([expect.stringMatching(/can't read your rewards/)]));
    // The failed load leaves an empty list in which 501 can't be found. That must not count as an
    // unknown offer, which would end the request.
    expect(TestBed.inject(PendingOfferService).offerToApply()).toMatchObject({ id: '501' });
  });
});
