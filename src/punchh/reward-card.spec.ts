/*
 * Checks the reward cards and the conversion of Apple's answers, with a faked backend and a faked
 * dialog. The card tests follow an offer from tap to code: how often a code is requested, what
 * reaches the dialog, and what remains after a refusal. The others compare points with a price and
 * the two Apple formats with each other.
 */
import { Component, inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeWith } from '../core/facade/facade-fixture';
import { PunchhRedeemable, PunchhRedemption, PunchhReward } from '../core/models/punchh.model';
import { Modals } from '../core/shell/modals';
import { PunchhService } from './punchh.service';
import { PurchasableRewardCardBase } from './purchasable-reward-card.base';
import { RewardCardBase } from './reward-card.base';

/**
 * The base classes are abstract, so the tests need concrete components with empty templates.
 */
@Component({ template: '' })
class Card extends RewardCardBase {}
@Component({ template: '' })
class SaleCard extends PurchasableRewardCardBase {}

const code = new PunchhRedemption({ redemption_tracking_code: 'R-1', redeemable_id: 601 });
const offer = new PunchhReward({ reward_id: 501, name: 'Free Fries' });

function cardOf(reward: object, answers = {}) {
  const app = facadeWith(answers, { punchh: true, emptyRewardImage: 'none.png' });
  // The spy sits on the prototype, because PunchhService creates its own Modals instance and
  // doesn't inject it.
  const ask = vi.spyOn(Modals.prototype, 'ask').mockResolvedValue(undefined);
  const card = TestBed.createComponent(Card, { bindings: [inputBinding('reward', () => reward)] });
  card.detectChanges();
  return { ...app, card: card.componentInstance, ask };
}
beforeEach(() => TestBed.configureTestingModule({ providers: [provideTranslateService()] }));
afterEach(() => vi.restoreAllMocks());

test('an offer is turned into a code once, despite further taps', async () => {
  const { card, ask, sent } = cardOf(offer, { purchaseReward: code });
  const first = card.openScanReward();
  // The promise is set before openScanReward first waits, so it is visible without an await.
  expect(card.loadingPromise()).not.toBeNull();
  await Promise.all([first, card.openScanReward()]);
  expect(card.loadingPromise()).toBeNull();
  // The third call finds the code kept by the first and requests no other.
  await card.openScanReward();
  expect(sent.filter((name) => name === 'purchaseReward')).toHaveLength(1);
  const data = { reward: code, isUnblocked: false, scanReward: true };
  // Three calls open two dialogs, because the one made during the request returns early.
  expect(ask.mock.calls.map(([, options]) => options.props)).toEqual([{ data }, { data }]);
  // The image still comes from the offer, not from the code, and falls back to the default.
  expect(card.getRewardImage()).toBe('none.png');
});

test('a refused offer opens nothing and can be retried, and opening a reward for points never buys it', async () => {
  const { card, ask } = cardOf(offer, { purchaseReward: new Error('No.') });
  await expect(card.openScanReward()).rejects.toThrow('No.');
  expect([card.loadingPromise(), ask.mock.calls]).toEqual([null, []]);

  // The second card needs a fresh injector, and the reset also drops the providers from
  // beforeEach.
  TestBed.resetTestingModule().configureTestingModule({ providers: [provideTranslateService()] });
  // A PunchhRedeemable is not a PunchhReward, so the card shows it without requesting a code.
  const sale = cardOf(new PunchhRedeemable({ redeemable_id: 301, points_required_to_redeem: 150 }));
  await sale.card.openScanReward();
  expect(sale.sent).not.toContain('purchaseReward');
});

// The points needed are 150 minus the balance: 100 leaves 50, and 200 gives -50. Exactly 0 already
// unlocks.
test.each([
  [100, false, 50],
  [150, true, 0],
  [200, true, -50],
])('with %i points a reward for 150 is unlocked: %s', (points, isUnlocked, missing) => {
  facadeWith();
  const reward = new PunchhRedeemable({ points_required_to_redeem: 150 });
  const bindings = [inputBinding('reward', () => reward), inputBinding('loyaltyPoints', () => points)];
  const fixture = TestBed.createComponent(SaleCard, { bindings });
  fixture.detectChanges();
  const card = fixture.componentInstance;
  expect([card.isUnlocked(), card.getPointsNeeded()]).toEqual([isUnlocked, missing]);
});

test('the results of Apple in a browser and on a phone are converted to one format', () => {
  facadeWith();
  const service = TestBed.inject(PunchhService);
  const ids = { external_source_id: 'id', authorization_code: 'c' };
  const authorization = { id_token: 'id', code: 'c', state: 's' };
  const named = service.getPunchhAppleConnect({ authorization, user: { name: { firstName: 'Ann' } } });
  expect({ ...named }).toEqual({ user: { first_name: 'Ann', last_name: '', ...ids }, state: 's' });
  // Without fullName, both names must be empty strings.
  const { user } = service.getPunchhAppleConnect({ identityToken: 'id', authorizationCode: 'c' });
  expect(user).toEqual({ first_name: '', last_name: '', ...ids });
});
