import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Store, provideStore } from '@ngrx/store';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { AlertModalConfig } from '../../../core/models/alert-modal-config.model';
import { Basket } from '../../../core/models/basket.model';
import { ModalController } from '../../../core/shell/modal-controller.adapter';
import { AppStateActionType as Type } from '../../../core/state/app-state';
import { rootReducers } from '../../../core/state/root.reducers';
import { OrderFlowService } from './order-flow.service';

const reward = (rewardid: number) => ({ rewardid, reference: `${rewardid}`, externalreference: `9${rewardid}` });

function setUp({ wallet = [] as object[], answer = undefined as object | undefined, isOffline = false } = {}) {
  const done: string[] = [];
  const dispatch = (type: string, payload: unknown) => TestBed.inject(Store).dispatch({ type, payload });
  const actions = {
    getLoyaltyRewards: async () => wallet,
    getPurchasableRewards: async () => ({ payload: [{ redeemable_id: 5, points_required_to_redeem: 150 }] }),
    removeReward: async ({ rewardid }: { rewardid: number }) => {
      done.push(`reward ${rewardid}`);
      dispatch(Type.SET_BASKET, new Basket({ id: 'b1', appliedrewards: [] }));
    },
    deleteFromBasket: async ({ id }: { id: number }) => {
      if (isOffline) throw new Error('offline');
      done.push(`line ${id}`);
    },
    openAlertModal: ({ title }: AlertModalConfig) => done.push(title!),
  };
  const modal = { present: async () => undefined, onDidDismiss: async () => ({ data: answer }) };
  const go = async (route: string | string[]) => done.push([route].flat().join('/'));
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      { provide: AppStateActions, useValue: actions },
      { provide: ModalController, useValue: { create: async () => modal } },
      { provide: Router, useValue: { navigate: go, navigateByUrl: go } },
    ],
  });
  const flow = TestBed.inject(OrderFlowService);
  return { flow, done, dispatch };
}

test.each([
  { case: 'unknown', applied: [reward(1)], wallet: [], removed: true },
  { case: 'one of two in the wallet', applied: [reward(1), reward(2)], wallet: [{ reward_id: 92 }], removed: false },
  { case: 'for sale', applied: [reward(5)], wallet: [], removed: false },
  { case: 'too expensive by now', applied: [reward(5)], wallet: [], points: 149, removed: true },
])('removes rewards that are $case: $removed', async ({ applied, wallet, points = 150, removed }) => {
  const { flow, done, dispatch } = setUp({ wallet });
  dispatch(Type.SET_BASKET, new Basket({ id: 'b1', appliedrewards: applied }));
  // The check waits for the balance.
  expect(await flow.checkRewardValidity()).toBe(false);
  dispatch(Type.PUNCHH_USER, { balance: { account_balance: { redeemable_points: points } } });
  expect(await flow.checkRewardValidity()).toBe(false);
  expect(done).toEqual(removed ? [`reward ${applied[0].rewardid}`, 'Oops!'] : []);
});

test('the check returns `true` if the total has changed', async () => {
  const { flow, dispatch } = setUp();
  dispatch(Type.PUNCHH_USER, { balance: {} });
  dispatch(Type.SET_BASKET, new Basket({ id: 'b1', appliedrewards: [reward(1)] }));
  expect(await flow.checkRewardValidity()).toBe(true);
});

test.each([
  { answer: { continue: true }, done: ['/location/mill/menu/burgers'] },
  { answer: { startNewOrder: true }, done: ['reward 1', 'line 7', 'line 8', '/'] },
  { answer: { startNewOrder: true }, isOffline: true, done: ['reward 1', 'Error'] },
  { answer: undefined, done: [] },
])('asks before a new order if the bag has items: $answer', async ({ answer, isOffline, done }) => {
  const app = setUp({ answer, isOffline });
  const restaurant = { slug: 'mill', menu: { categories: [{ slug: 'burgers', products: [] }] } };
  const products = [{ id: 7 }, { id: 8 }];
  app.dispatch(Type.SET_BASKET, new Basket({ id: 'b1', restaurant, products, appliedrewards: [reward(1)] } as never));
  await app.flow.startNewOrder();
  expect(app.done).toEqual(done);
});
