import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { basketAt, facadeWith, refusal, restaurant } from '../../../../core/facade/facade-fixture';
import { PunchhRedeemable, PunchhRedemption, PunchhReward } from '../../../../core/models/punchh.model';
import { AppStateActionType as Type } from '../../../../core/state/app-state';
import { screenOf } from '../../../../core/util/screen-fixture';
import { PunchhHelperService } from '../punchh-helper.service';
import { RewardModalData } from '../reward-modal-data';
import { CommonRewardButtonsComponent } from './common-reward-buttons.component';

const fries = new PunchhRedeemable({ redeemable_id: 301, name: 'Fries', points_required_to_redeem: 150 });
const dessert = new PunchhReward({ reward_id: 502, name: 'Dessert', meta_data: '{"keyword":"free-dessert"}' });

async function start(data: Partial<RewardModalData>, codeHeld?: unknown) {
  const navigate = vi.fn().mockResolvedValue(true);
  const getUnusedCode = vi.fn(async () => {
    if (codeHeld instanceof Error) throw codeHeld;
    return codeHeld;
  });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Router, useValue: { navigate } },
      { provide: PunchhHelperService, useValue: { getUnusedCode } },
    ],
  });
  const app = facadeWith();
  const fixture = TestBed.createComponent(CommonRewardButtonsComponent, {
    bindings: [inputBinding('data', () => ({ scanReward: false, ...data }))],
  });
  const screen = screenOf(fixture);
  await screen.settle();
  return { ...app, screen, navigate };
}

const ORDER = /Select_Location|add_to_order/;
const REDEEM = /redeem-in-store/;

test.each([
  ['an offer', { reward: dessert }, { rewardFlowId: 502, offerParam: 'free-dessert' }],
  ['a reward on sale', { purchasableReward: fries }, { rewardFlowId: '301', offerParam: '' }],
])('%s is in the URL of the bag, or of the finder if there is no restaurant', async (_, data, queryParams) => {
  const { dispatch, navigate, screen } = await start(data);
  await screen.tap(ORDER);
  dispatch(Type.SET_BASKET, basketAt(1, { restaurant: restaurant(1) }));
  await screen.settle();
  await screen.tap(ORDER);
  expect(navigate.mock.calls).toEqual([
    [['/'], { queryParams }],
    [['/order/my-bag'], { queryParams }],
  ]);
});

test('a reward is bought only after a confirmation, which is not in the URL', async () => {
  const { alerts, answer, navigate, screen } = await start({ purchasableReward: fries });
  for (const isWanted of [false, true]) {
    await screen.tap(REDEEM);
    await vi.waitFor(() => expect(alerts()).toHaveLength(isWanted ? 2 : 1));
    expect(navigate).not.toHaveBeenCalled();
    answer(isWanted);
  }
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledOnce());
  const options = { queryParams: { rewardId: '301' }, state: { redeemNow: true } };
  expect(navigate).toHaveBeenCalledWith(['/rewards/check-in-store'], expect.objectContaining(options));
});

test('a paid code is shown without a question, and nothing is bought if the balance is unknown', async () => {
  const held = await start({ purchasableReward: fries }, new PunchhRedemption({ redeemable_id: 301 }));
  await held.screen.tap(REDEEM);
  await vi.waitFor(() => expect(held.navigate).toHaveBeenCalledOnce());
  expect(held.navigate).toHaveBeenCalledWith(['/rewards/check-in-store'], { queryParams: { rewardId: '301' } });
  expect(held.alerts()).toEqual([]);

  TestBed.resetTestingModule();
  const lost = await start({ purchasableReward: fries }, Object.assign(new Error(), refusal(202, 'Not now.')));
  await lost.screen.tap(REDEEM);
  await vi.waitFor(() => expect(lost.screen.text('[role=alert]')).toBe('Not now.'));
  expect([lost.navigate.mock.calls, lost.alerts()]).toEqual([[], []]);
});

test('for use in the restaurant there is no order button, and a locked reward shows its price', async () => {
  const { screen } = await start({ purchasableReward: fries, inStore: true, isLocked: true });
  expect(() => screen.control(ORDER)).toThrow();
  expect(screen.control<HTMLButtonElement>(REDEEM).disabled).toBe(true);
  expect(screen.text('.why')).toBe('Unlock at 150 Zivar');
});
