/*
 * Runs the rewards page with a real state and a stubbed list of groups, and checks which tab
 * opens, what is locked and how loading recovers from failures. The open function signs a member
 * in, creates the page and enters it, and its helpers wait until the three tabs are there.
 */
import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { facadeWith, member, offline } from '../../../core/facade/facade-fixture';
import { PunchhRedeemable, PunchhReward } from '../../../core/models/punchh.model';
import { SeoService } from '../../../core/shell/seo.service';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomRewardCardComponent } from '../../shared/rewards/custom-reward-card/custom-reward-card.component';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { RewardParamsService } from '../../shared/rewards/reward-params.service';
import { StarTrackerComponent } from '../../shared/star-tracker/star-tracker.component';
import { CustomRewardsComponent } from './custom-rewards.component';

/**
 * The keyword is a number here but text in a link, so the case "42" below also checks that the two
 * are compared as the same type.
 */
const shake = new PunchhRedeemable({
  redeemable_id: 303,
  points_required_to_redeem: 300,
  meta_data: '{"key":"reward","keyword":42}',
});
/**
 * The first group is marked as selected, yet the tests expect the offers at first: the page goes
 * by its own choice of tab.
 */
const groups = [
  { selected: true, header: '150', associatedRewards: [] },
  { selected: false, header: '300', associatedRewards: [shake] },
  { selected: false, header: 'Offers', associatedRewards: [new PunchhReward({ reward_id: 501 })] },
];

/**
 * Passing null for the points leaves the balance unloaded, unlike a balance of 0.
 */
function open({ offer = '', createGroups = async (): Promise<unknown> => groups, points = 150 as number | null } = {}) {
  const route = {
    snapshot: { data: {} },
    paramMap: of(convertToParamMap({ offer })),
    queryParamMap: of(convertToParamMap({})),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: route },
      { provide: SeoService, useValue: { addSeoData: () => undefined } },
      { provide: PunchhHelperService, useValue: { createGroups } },
    ],
  }).overrideComponent(CustomRewardsComponent, {
    remove: { imports: [CustomRewardCardComponent, StarTrackerComponent] },
    add: { schemas: [CUSTOM_ELEMENTS_SCHEMA] },
  });
  const facade = facadeWith();
  facade.dispatch('AUTHENTICATE', member());
  if (points !== null) facade.dispatch('LOYALTY_POINTS', { currentPoints: points });
  const fixture = TestBed.createComponent(CustomRewardsComponent);
  const screen = screenOf(fixture);
  // No Ionic outlet runs here, so the test calls the page's hooks itself.
  fixture.componentInstance.ionViewWillEnter();
  const tabs = () =>
    vi.waitFor(async () => {
      await screen.settle();
      const all = [...screen.element.querySelectorAll('.chip')];
      expect(all).toHaveLength(3);
      return all;
    });
  const chosen = async () => (await tabs()).filter(({ ariaPressed }) => ariaPressed === 'true').map(({ id }) => id);
  return { ...facade, ...screen, page: fixture.componentInstance, tabs, chosen };
}

test.each([
  ['', 'Offers'],
  ['42', '300'],
  ['unknown', 'Offers'],
])('the URL /rewards/%s opens the tab %s', async (offer, header) => {
  const { chosen, page } = open({ offer });
  const params = TestBed.inject(RewardParamsService);
  expect(await chosen()).toEqual([header]);
  // An offer can be taken only if the URL had one, so the empty case expects false.
  expect(params.takeOffer(offer)).toBe(!!offer);
  // Sets the offer again, so that the last check depends on leaving the page and not on the offer
  // having been taken before.
  params.setOfferParams(offer);
  page.ionViewWillLeave();
  expect(params.takeOffer(offer)).toBe(false);
});

test('shows whether the member can afford a price, and keeps the selected tab', async () => {
  const { page, tabs, tap, chosen } = open();
  const icons = (await tabs()).map((tab) => tab.querySelector('use')?.getAttribute('href')?.split('#')[1]);
  // With 150 points, the price of 150 is just affordable and 300 is locked. The offers have no
  // price, and so no icon.
  expect(icons).toEqual(['star-flat', 'lock', undefined]);
  await tap('300 Zivar Rewards');
  page.ionViewWillLeave();
  // The second visit loads the groups again, but without a linked offer this must not move the
  // selection.
  page.ionViewWillEnter();
  expect(await chosen()).toEqual(['300']);
});

test('can load the rewards again after a failure', async () => {
  const createGroups = vi.fn().mockRejectedValueOnce(offline()).mockResolvedValue(groups);
  const { settle, tap, chosen } = open({ createGroups });
  // The button appears only once the failure has been handled, so the step is repeated until it
  // succeeds.
  await vi.waitFor(async () => {
    await settle();
    await tap('Try Again');
  });
  expect(await chosen()).toEqual(['Offers']);
});

test('can load the points again, because all rewards are locked without them', async () => {
  const { tabs, tap, text, dispatch, actions } = open({ points: null });
  await tabs();
  // Replaced only after the first load, so the single expected call is that of the button.
  const load = vi.spyOn(actions, 'getPunchhUser').mockImplementation(async () => {
    dispatch('LOYALTY_POINTS', { currentPoints: 150 });
    return null;
  });
  await tap('Try Again');
  await vi.waitFor(() => expect(load).toHaveBeenCalledOnce());
  await tabs();
  expect(text()).not.toContain('Try Again');
});
