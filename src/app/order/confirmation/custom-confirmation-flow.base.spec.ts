import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { Answers, basketAt, facadeWith, member, offline, restaurant } from '../../../core/facade/facade-fixture';
import { Order } from '../../../core/models/order.model';
import { NetworkWatch } from '../../../core/native/network-watch.adapter';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { AppReview } from '../../../core/shell/review/app-review.service';
import { dayjs } from '../../../core/util/date';
import { changeSettings } from '../../settings/environment';
import { AppReviewModalComponent } from '../../shared/app-review-modal/app-review-modal.component';
import { CustomConfirmationFlowBase } from './custom-confirmation-flow.base';
import { FormatReadyTimePipe } from './format-ready-time.pipe';

@Component({ template: '' })
class ConfirmationPage extends CustomConfirmationFlowBase {}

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

/** The page just after the order, or opened again later. */
async function enter(order: Order, answers: Answers = {}, isMobileApp = true) {
  vi.useFakeTimers();
  const connected = new Subject<boolean>();
  const use = (provide: unknown, useValue: object) => ({ provide, useValue });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      use(Router, { url: '/order/confirmation' }),
      use(ActivatedRoute, {}),
      use(Platform, { is: (name: string) => name === 'desktop' }),
      use(NativeShellService, {}),
      use(NetworkWatch, { connected }),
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
  const page = TestBed.createComponent(ConfirmationPage).componentInstance;
  page.ionViewWillEnter();
  await vi.runAllTimersAsync();
  const releases = () => facade.sent.filter((name) => name === 'submitManulFire').length;
  const answer = async (confirmed: boolean) => {
    alerts.mock.lastCall![0].callback!(confirmed);
    await vi.runAllTimersAsync();
  };
  return { ...facade, page, releases, answer, connected };
}

test('shows the order as it stands, and as it was placed when the platform does not answer', async () => {
  const ready = placed({ status: 'Completed', restaurant: restaurant(101) });
  const { page } = await enter(placed(), { order: ready });
  expect([page.orderResponse()?.status, page.tip(), page.basket()?.total]).toEqual(['Completed', 2, 9]);
  TestBed.resetTestingModule();
  const offlinePage = (await enter(placed({ timemode: 'advance', status: 'Scheduled' }))).page;
  expect(offlinePage.orderResponse()?.status).toBe('Scheduled');
  // On the restaurant's clock, wherever the guest is.
  expect(new FormatReadyTimePipe().transform(offlinePage.orderResponse()?.readytime)).toBe('05:30 PM MONDAY, MAR 08');
});

test('whoever has ordered is asked how it went, by the dialog of the brand', async () => {
  const ask = vi.spyOn(AppReview.prototype, 'initReviewProcess').mockResolvedValue();
  await enter(placed());
  expect(await ask.mock.lastCall?.[0]?.()).toBe(AppReviewModalComponent);
});

describe('the release of an order', () => {
  const refused = placed({ success: false });

  test.each<[string, object, Answers, boolean, number, boolean]>([
    ['goes out once', {}, {}, true, 1, false],
    ['is tried three times', {}, { submitManulFire: offline() }, true, 3, true],
    ['may fail when the kitchen has begun', { status: 'In Progress' }, { submitManulFire: offline() }, true, 3, false],
    ['counts a refusal as a failure', {}, { submitManulFire: refused }, true, 3, true],
    [
      'ends when the order was cancelled elsewhere',
      {},
      { submitManulFire: placed({ success: false, status: 'Canceled' }) },
      true,
      1,
      false,
    ],
    ['is not for a cancelled order', { status: 'Canceled' }, {}, true, 0, false],
    ['is not for one that was handed over', { status: 'Completed' }, {}, true, 0, false],
    ['is not for a scheduled one', { timemode: 'advance' }, {}, true, 0, false],
    ['is not for a delivery in the phone app', { deliverymode: 'dispatch' }, {}, true, 0, false],
    ['is for a delivery on the web', { deliverymode: 'dispatch' }, {}, false, 1, false],
  ])('%s', async (_, data, answers, isPhone, count, isHeldBack) => {
    const { page, releases } = await enter(placed(data), answers, isPhone);
    expect([releases(), page.isHeldBack()]).toEqual([count, isHeldBack]);
  });

  test.each<[string, (visit: Awaited<ReturnType<typeof enter>>) => void]>([
    [
      'the page is next opened',
      ({ page }) => {
        page.ionViewWillLeave();
        page.ionViewWillEnter();
      },
    ],
    ['the connection is back', ({ connected }) => connected.next(true)],
  ])('is tried again when %s, and until then the order is not done with', async (_, act) => {
    let isUp = false;
    const submitManulFire = () => (isUp ? placed({ status: 'In Progress' }) : offline());
    const visit = await enter(placed(), { submitManulFire });
    const { page, now } = visit;
    expect([page.isHeldBack(), !!now().confirmationPageViewed]).toEqual([true, false]);
    isUp = true;
    act(visit);
    await vi.runAllTimersAsync();
    expect([page.isHeldBack(), page.orderResponse()?.status]).toEqual([false, 'In Progress']);
    expect(now().confirmationPageViewed).toBe(true);
  });

  test('no longer matters when the order has been cancelled', async () => {
    const { page } = await enter(placed(), { submitManulFire: offline() });
    expect(page.isHeldBack()).toBe(true);
    await page.getPriorOrderResponse(placed({ status: 'Canceled' }), false);
    expect(page.isHeldBack()).toBe(false);
  });

  test('is not for food that nobody waits for any longer', async () => {
    const readytime = dayjs().subtract(2, 'hours').utcOffset(-5).format('YYYYMMDD HH:mm');
    expect((await enter(placed({ readytime }))).releases()).toBe(0);
  });
});

test('the heart is that of the favourite with the same food, whatever others are called', async () => {
  const tea = { vendorid: 101, products: [{ name: 'Iced Tea' }] };
  const [old, added] = [
    { id: 1, name: 'Lunch', vendorid: 101, products: [{ name: 'Fries' }] },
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
  ['nothing of the kind', [], []],
])('the balance is read anew after an order with %s, and after its end', async (_, appliedrewards, reads) => {
  const order = placed({ timemode: 'advance', status: 'Scheduled' });
  const canceled = { cancelOrder: placed({ status: 'Canceled' }), recentOrders: [], getPurchasableRewards: {} };
  const { page, actions, dispatch, answer } = await enter(order, canceled);
  const balance = vi.spyOn(actions, 'getPunchhUser').mockResolvedValue(null);
  dispatch('AUTHENTICATE', member());
  dispatch('SET_LAST_SESSION_ORDER', { basket: basketAt(101, { appliedrewards }), orderResponse: { ...order } });
  page.ionViewWillEnter();
  void page.cancelOrder(order);
  await answer(true);
  expect(page.orderResponse()?.status).toBe('Canceled');
  expect(balance.mock.calls).toEqual([...reads, [null, '0']]);
});
