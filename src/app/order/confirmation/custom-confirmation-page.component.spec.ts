import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import {
  Answers,
  basketAt,
  facadeWith,
  member,
  offline,
  refusal,
  restaurant,
} from '../../../core/facade/facade-fixture';
import { Order } from '../../../core/models/order.model';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { AppReview } from '../../../core/shell/review/app-review.service';
import { changeSettings } from '../../settings/environment';
import { AppReviewModalComponent } from '../../shared/app-review-modal/app-review-modal.component';
import { CustomConfirmationPageComponent } from './custom-confirmation-page.component';
import { FormatReadyTimePipe } from './format-ready-time.pipe';

@Component({ template: '' })
class ConfirmationPage extends CustomConfirmationPageComponent {}

const placed = (data: object = {}) =>
  new Order({
    id: 'o1',
    vendorid: 101,
    status: 'Pending Manual Fire',
    timemode: 'asap',
    deliverymode: 'pickup',
    readytime: '20270308 17:30',
    ...data,
  } as object);

/** Opens the page for a placed order. */
async function enter(order: Order, answers: Answers = {}, isMobileApp = true) {
  vi.useFakeTimers();
  const use = (provide: unknown, useValue: object) => ({ provide, useValue });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      use(Router, { url: '/order/confirmation' }),
      use(ActivatedRoute, { snapshot: {} }),
      use(Platform, { is: (name: string) => name === 'desktop' }),
      use(NativeShellService, {}),
    ],
  });
  changeSettings({ isMobileApp, searchForAssociatedFavorite: true });
  const facade = facadeWith({ order: offline(), submitManulFire: placed({ status: 'In Progress' }), ...answers });
  const alerts = vi.spyOn(facade.actions, 'openAlertModal');
  const billingaccounts = [{ tipportion: 1.5 }, { tipportion: 0.5 }];
  facade.dispatch('SET_LOCATION', restaurant(101));
  facade.dispatch('SET_LAST_SESSION_ORDER', {
    basket: basketAt(101, { total: 9 }),
    paymentData: { billingaccounts },
    orderResponse: { ...order },
  });
  facade.actions.viewedConfirmationPage(false);
  const fixture = TestBed.createComponent(ConfirmationPage);
  const page = fixture.componentInstance;
  page.ionViewWillEnter();
  await vi.runAllTimersAsync();
  fixture.detectChanges();
  const answer = async (confirmed: boolean) => {
    await vi.runAllTimersAsync();
    alerts.mock.lastCall![0].callback!(confirmed);
    await vi.runAllTimersAsync();
  };
  return { ...facade, page, answer };
}

test('shows the current state of the order, or the original one if the platform does not respond', async () => {
  const ready = placed({ status: 'Completed', restaurant: restaurant(101) });
  const { page } = await enter(placed(), { order: ready });
  expect([page.orderResponse()?.status, page.tip(), page.basket()?.total]).toEqual(['Completed', 2, 9]);
  TestBed.resetTestingModule();
  const offlinePage = (await enter(placed({ timemode: 'advance', status: 'Scheduled' }))).page;
  expect(offlinePage.orderResponse()?.status).toBe('Scheduled');
  // The time is in the restaurant's time zone.
  expect(new FormatReadyTimePipe().transform(offlinePage.orderResponse()?.readytime)).toBe('05:30 PM MONDAY, MAR 08');
});

test.each([
  ['a new order at once', 0, 'Pending Manual Fire'],
  ['an older one only after it is loaded, because it may have changed', 60_000, undefined],
])('shows %s', async (_, age, shown) => {
  const { page, dispatch } = await enter(placed(), {
    order: ({ id }: Order) => placed({ id, status: 'Completed' }),
  });
  page.ionViewWillLeave();
  const placedAt = Date.now() - age;
  dispatch('CONFIRMATION_PAGE_VIEWED', false);
  dispatch('SET_LAST_SESSION_ORDER', { basket: basketAt(101), placedAt, orderResponse: placed({ id: 'o2' }) });
  page.ionViewWillEnter();
  expect(page.orderResponse()?.status).toBe(shown);
  await vi.runAllTimersAsync();
  expect(page.orderResponse()?.status).toBe('Completed');
});

test('shows the address of a new order at once, even if another restaurant is selected', async () => {
  const { page, dispatch } = await enter(placed());
  page.ionViewWillLeave();
  dispatch('CONFIRMATION_PAGE_VIEWED', false);
  dispatch('SET_LOCATION', restaurant(102));
  const basket = basketAt(101, { restaurant: restaurant(101) });
  dispatch('SET_LAST_SESSION_ORDER', { basket, placedAt: Date.now(), orderResponse: placed({ id: 'o2' }) });
  page.ionViewWillEnter();
  expect(page.location()?.id).toBe(101);
});

test.each<[string, unknown, string, boolean]>([
  ['started', placed({ status: 'In Progress', success: true }), 'In Progress', true],
  ['not received', offline(), 'Pending Manual Fire', false],
])('asks for a review only if the kitchen has the order: %s', async (_, submitManulFire, status, isAsked) => {
  const ask = vi.spyOn(AppReview.prototype, 'initReviewProcess').mockResolvedValue();
  // The page loads before the kitchen gets the order.
  const { page, actions, now } = await enter(placed(), { submitManulFire });
  expect(ask).not.toHaveBeenCalled();
  actions.submitManualFire(placed()).catch(() => undefined);
  await vi.runAllTimersAsync();
  TestBed.tick();
  expect([page.orderResponse()?.status, page.missed(), now().confirmationPageViewed]).toEqual([
    status,
    isAsked ? undefined : 'given up',
    true,
  ]);
  expect(await ask.mock.lastCall?.[0]?.()).toBe(isAsked ? AppReviewModalComponent : undefined);
});

test('shows no order after a sign-out', async () => {
  const { page, actions } = await enter(placed({ deliverymode: 'dispatch' }));
  expect(page.orderResponse()).not.toBeNull();
  await actions.userLoggedOut();
  expect([page.orderResponse(), page.basket()]).toEqual([null, null]);
});

test('the heart belongs to the favourite with the same items, even if another has the same name', async () => {
  const tea = { vendorid: 101, products: [{ name: 'Iced Tea', choices: [] }] };
  const [old, added] = [
    { id: 1, name: 'Lunch', vendorid: 101, products: [{ name: 'Fries', choices: [] }] },
    { id: 2, name: 'Lunch', ...tea },
  ];
  let favorites = [old];
  const gone: unknown[] = [];
  const { page, actions, dispatch, answer } = await enter(placed({ ...tea, timemode: 'advance' }), {
    createBasketFromOrder: basketAt(101, tea),
    favoriteOrders: () => favorites,
    addFavoriteOrder: () => (favorites = [old, added]),
    deleteFavoriteOrder: (_: unknown, favorite: { id: number }) => {
      gone.push(favorite.id);
      favorites = [old];
    },
  });
  dispatch('AUTHENTICATE', member());
  const order = page.orderResponse()!;
  void page.handleFavorite(order);
  await answer(false);
  expect(page.saved()).toBe(false);

  void page.handleFavorite(order);
  actions.setFavoriteName('Lunch');
  await answer(true);
  expect(page.saved()).toBe(true);

  void page.handleFavorite(order);
  await answer(true);
  expect([gone, page.saved()]).toEqual([[2], false]);
});

test.each([
  ['a reward', [{ reference: '301' }], [[null, 'anew']]],
  ['no reward', [], []],
])(
  'reloads the points after an order only if it has a reward (%s), but always after a cancellation',
  async (_, appliedrewards, reads) => {
    const order = placed({ timemode: 'advance', status: 'Scheduled' });
    const canceled = { cancelOrder: placed({ status: 'Canceled' }), recent: [], getPurchasableRewards: {} };
    const { page, actions, dispatch, answer } = await enter(order, canceled);
    const balance = vi.spyOn(actions, 'getPunchhUser').mockResolvedValue(null);
    dispatch('AUTHENTICATE', member());
    dispatch('SET_LAST_SESSION_ORDER', { basket: basketAt(101, { appliedrewards }), orderResponse: { ...order } });
    page.ionViewWillEnter();
    void page.cancelOrder(order);
    await answer(true);
    expect(page.orderResponse()?.status).toBe('Canceled');
    expect(balance.mock.calls).toEqual([...reads, [null, '0']]);
  },
);

test('no longer offers to cancel an order that the kitchen has started meanwhile', async () => {
  let current = placed({ timemode: 'advance', status: 'Scheduled' });
  const cancelOrder = () => {
    current = placed({ timemode: 'advance', status: 'In Progress' });
    return refusal(203, 'Too late.');
  };
  const { page, answer } = await enter(current, { order: () => current, cancelOrder });
  void page.cancelOrder(page.orderResponse()!);
  await answer(true);
  expect(page.orderResponse()?.isScheduledOrder()).toBe(false);
});

test('an order is not cancelled if the guest keeps it after all', async () => {
  const { page, answer, alerts } = await enter(placed({ timemode: 'advance', status: 'Scheduled' }));
  void page.cancelOrder(page.orderResponse()!);
  await answer(false);
  expect([alerts().length, page.orderResponse()?.status]).toEqual([1, 'Scheduled']);
});
