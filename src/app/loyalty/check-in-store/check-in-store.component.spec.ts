/*
 * Runs the check-in page against a fake rewards helper and follows what it requests, shows and
 * reports. `open` builds the page and returns it with the facade, the screen and `asked`, the
 * names of the helper's operations in the order of their calls. Consent reaches the page through
 * `history.state.redeemNow`, so a test sets it before `visit` or before a navigation. Most cases
 * then compare the number of purchases with the code, timer or alerts on the screen.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router, convertToParamMap, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { facadeWith, member, offline } from '../../../core/facade/facade-fixture';
import { PunchhRedeemable, PunchhRedemption, PunchhReward } from '../../../core/models/punchh.model';
import { SeoService } from '../../../core/shell/seo.service';
import { pause } from '../../../core/util/pause';
import { screenOf } from '../../../core/util/screen-fixture';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { CheckInStoreComponent } from './check-in-store.component';

const fries = new PunchhRedeemable({ redeemable_id: 301, name: 'Fries', points_required_to_redeem: 150 });
/**
 * Builds a code that lasts 15 minutes and was made some minutes ago. `codeMade(5)` has 10 minutes
 * left, which the page shows as 9:59, and `codeMade(20)` ended 5 minutes ago.
 */
const codeMade = (minutesAgo = 0) => {
  const now = Date.now();
  const at = (minutes: number) => new Date(now + minutes * 60_000).toISOString();
  const times = { created_at: at(-minutesAgo), expiring_at: at(15 - minutesAgo) };
  return new PunchhRedemption({ redemption_tracking_code: 'R-1', redeemable_id: 301, ...times });
};

function open(query: Record<string, string>, answers: Partial<Record<keyof PunchhHelperService, unknown>> = {}) {
  const asked: string[] = [];
  // Fakes one operation of the helper. A function is called anew for each request, so it can
  // answer differently each time or do something first. An `Error` is thrown, which rejects the
  // promise, and other values are returned. An answer of `undefined` falls back to the usual one.
  const operation = (name: string, usual?: unknown) => async () => {
    asked.push(name);
    const answer = (answers as Record<string, unknown>)[name] ?? usual;
    const given = typeof answer === 'function' ? answer() : answer;
    if (given instanceof Error) throw given;
    return given;
  };
  const helper = {
    getRewardById: operation('getRewardById', fries),
    getExistingReward: operation('getExistingReward'),
    getUnusedCode: operation('getUnusedCode'),
    getUserOffers: operation('getUserOffers', []),
    getActiveRedemption: operation('getActiveRedemption', codeMade),
  };
  // Holds the first URL's parameters and doesn't change, so a later navigation reaches the page
  // only through the router's events.
  const queryParamMap = new BehaviorSubject(convertToParamMap(query));
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { data: {} }, queryParamMap } },
      { provide: SeoService, useValue: { addSeoData: () => undefined } },
      { provide: PunchhHelperService, useValue: helper },
    ],
  });
  const facade = facadeWith();
  // The member's own code, which the page shows if no reward is chosen.
  facade.dispatch('AUTHENTICATE', member({ qrCode: 'M-1' }));
  const fixture = TestBed.createComponent(CheckInStoreComponent);
  const screen = screenOf(fixture);
  const visit = async () => {
    fixture.componentInstance.ionViewWillEnter();
    // The skeleton stays until the page has made its choice, which takes several requests, so this
    // retries until it has gone.
    await vi.waitFor(async () => {
      await screen.settle();
      expect(screen.element.querySelector('.skeleton')).toBeNull();
    });
  };
  // Counts requests for a new code, including those that fail.
  const bought = () => asked.filter((name) => name === 'getActiveRedemption').length;
  return { ...facade, ...screen, page: fixture.componentInstance, visit, asked, bought };
}

/**
 * True for the member's own code as well as a reward's, so some tests also check the timer or the
 * reward's name.
 */
const hasCode = ({ element }: { element: HTMLElement }) => !!element.querySelector('app-qr-code');

describe('CheckInStoreComponent', () => {
  // The tests share one browser history. A consent left in it would make the next test buy a code.
  afterEach(() => history.replaceState(null, ''));

  it('buys a code only after a new consent, which is removed before the request and valid once', async () => {
    const statesAtPurchase: unknown[] = [];
    // Records the consent at the moment of the purchase. The single `false` expected below proves
    // that there was one request, and that the consent was used up before it.
    const app = open(
      { rewardId: '301' },
      { getActiveRedemption: () => (statesAtPurchase.push(history.state.redeemNow), codeMade()) },
    );
    history.replaceState({ redeemNow: true }, '');
    await app.visit();
    expect(statesAtPurchase).toEqual([false]);
    expect(app.text('[role=timer]')).toMatch(/ (15:00|14:5\d)/);

    // The second visit finds no unused code and no new consent, so it shows the reward without a
    // code.
    app.page.ionViewWillLeave();
    await app.visit();
    expect(app.bought()).toBe(1);
    expect(hasCode(app)).toBe(false);
  });

  it('buys a code after a consent in the details that were opened on this page', async () => {
    const app = open({});
    await app.visit();
    // Set before the navigation, because the page reads the state when the navigation ends.
    history.replaceState({ redeemNow: true }, '');
    await TestBed.inject(Router).navigateByUrl('/rewards/check-in-store?rewardId=301');
    // Only the last three calls count, because the first visit has already asked for an existing
    // reward. The order matters too: the page must look for a paid code before it buys one.
    await vi.waitFor(() =>
      expect(app.asked.slice(-3)).toEqual(['getRewardById', 'getUnusedCode', 'getActiveRedemption']),
    );
  });

  it('asks before it buys a new code', async () => {
    const app = open({ rewardId: '301' });
    await app.visit();
    // The member first declines, then agrees. The list of alerts keeps the answered ones, so it
    // grows to 1 and then 2, while the purchases go from 0 to 1. The second tap also proves that
    // declining ends the busy state, during which the page ignores taps.
    for (const [answer, count] of [[false, 0] as const, [true, 1] as const]) {
      await app.tap('CheckInStore.GetNewCode');
      await vi.waitFor(() => expect(app.alerts()).toHaveLength(count + 1));
      app.answer(answer);
      await vi.waitFor(() => expect(app.bought()).toBe(count));
      await vi.waitFor(async () => {
        await app.settle();
        expect(hasCode(app)).toBe(answer);
      });
    }
  });

  it('shows a paid, unused code and buys nothing', async () => {
    // Consent is given here, but the code with 10 minutes left is found first and ends the search.
    const app = open({ rewardId: '301' }, { getUnusedCode: codeMade(5) });
    history.replaceState({ redeemNow: true }, '');
    await app.visit();
    expect(app.text('[role=timer]')).toMatch(/ (9:59|10:00)$/);
    expect(app.bought()).toBe(0);
  });

  it('finds the code after a lost response', async () => {
    // The first look finds nothing, so the page buys. The request fails, and the second look finds
    // the code that was paid for.
    const codes = [undefined, codeMade()];
    const app = open(
      { rewardId: '301' },
      { getUnusedCode: () => codes.shift(), getActiveRedemption: () => new Error('lost') },
    );
    history.replaceState({ redeemNow: true }, '');
    await app.visit();
    expect(hasCode(app)).toBe(true);
    expect(app.alerts()).toEqual([]);
  });

  it('finds the code of an offer after a lost response', async () => {
    const offer = (code?: PunchhRedemption) => new PunchhReward({ reward_id: 501, redemption_details: code });
    // The offer arrives without a code, and creating one fails. The page then finds the code in
    // the member's offers by the same `reward_id`, 501.
    const lost = { getExistingReward: offer(), getActiveRedemption: () => new Error('lost') };
    const app = open({}, { ...lost, getUserOffers: [offer(codeMade(5))] });
    await app.visit();
    expect(app.text('[role=timer]')).toMatch(/ (9:59|10:00)$/);
    expect(app.alerts()).toEqual([]);
  });

  it('shows a failure, then the member’s own code', async () => {
    // The failure's fields are copied onto an `Error`, because the fake operation throws nothing
    // else. The lookup fails before the purchase, so nothing is bought.
    const app = open({ rewardId: '301' }, { getUnusedCode: () => Object.assign(new Error(), offline()) });
    history.replaceState({ redeemNow: true }, '');
    await app.visit();
    expect(app.alerts()).toHaveLength(1);
    expect(app.bought()).toBe(0);
    expect(hasCode(app)).toBe(true);
    expect(app.text()).not.toContain('Fries');
  });

  it('reports no failed purchase to the next person, after the member has signed out', async () => {
    // Signs the member out while the purchase is running, then lets it fail.
    const fail = () => (void app.actions.userLoggedOut(), new Error('no'));
    const app = open({ rewardId: '301' }, { getActiveRedemption: fail });
    history.replaceState({ redeemNow: true }, '');
    await app.visit();
    // Proves that the purchase was sent, so the missing alert isn't due to a skipped request.
    expect(app.bought()).toBe(1);
    expect(app.alerts()).toEqual([]);
  });

  it('renews an offer’s code without asking, and keeps the old one after a failure', async () => {
    const offer = new PunchhReward({ reward_id: 501, name: 'Free shake', redemption_details: codeMade(5) });
    // The list of offers is empty, so the page falls back to the code that came with the offer
    // itself.
    const app = open({}, { getExistingReward: offer, getActiveRedemption: () => new Error('no') });
    await app.visit();
    expect(app.bought()).toBe(1);
    expect(app.text('[role=timer]')).toMatch(/ (9:59|10:00)$/);
    await app.tap('Remove');
    expect(app.text()).not.toContain('Free shake');
    expect(hasCode(app)).toBe(true);
  });

  it('removes a reward for good while its new code is being created', async () => {
    let create!: (code: PunchhRedemption) => void;
    // Keeps the purchase open until the test calls `create`, so that the reward can be removed in
    // between.
    const getActiveRedemption = () => new Promise<PunchhRedemption>((resolve) => (create = resolve));
    const app = open({}, { getExistingReward: fries, getActiveRedemption });
    await app.visit();
    await app.tap('CheckInStore.GetNewCode');
    await vi.waitFor(() => expect(app.alerts()).toHaveLength(1));
    app.answer(true);
    await vi.waitFor(() => expect(app.bought()).toBe(1));
    await app.tap('Remove');
    // The page handles one wish after another. The purchase finishes first and brings the reward
    // back, then the waiting removal clears it again.
    create(codeMade());
    await pause();
    await app.settle();
    expect(app.text()).not.toContain('Fries');
  });

  it('reports that an offer gets no new code, if the old one has expired', async () => {
    // This code ended 5 minutes ago, longer than the 60 seconds of rest, so the page can't fall
    // back to it.
    const offer = new PunchhReward({ reward_id: 501, redemption_details: codeMade(20) });
    const app = open({}, { getExistingReward: offer, getActiveRedemption: () => new Error('no') });
    await app.visit();
    expect(app.alerts()).toHaveLength(1);
  });
});
