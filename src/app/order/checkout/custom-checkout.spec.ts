import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { TipService } from '../../../core/bag/tip.service';
import { ApplePayServiceDIToken } from '../../../core/checkout/apple-pay';
import { Answers, basketAt, facadeWith, member, refusal, restaurant } from '../../../core/facade/facade-fixture';
import { SharedComponentService } from '../../../core/handoff/shared-component.service';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Basket } from '../../../core/models/basket.model';
import { BillingScheme } from '../../../core/models/billing.model';
import { OloReward } from '../../../core/models/olo-reward.model';
import { Order } from '../../../core/models/order.model';
import { CheckoutConfirmation } from './checkout-confirmation';
import { CustomCheckoutComponent } from './custom-checkout.component';

@Component({ template: '' })
class Page extends CustomCheckoutComponent {
  refuse(failure: unknown, payments: number): void {
    this.sentAccounts = payments;
    void this.showRefusal(this.describeRefusal(failure));
  }
}

const food = { products: [new BasketProduct({ id: 1, name: 'Fries', quantity: 1 })], total: 0, timemode: 'asap' };

function openPage(answers: Answers = {}, basket: object = food, user: object | null = null) {
  const showTimeModeSelection = vi.fn().mockRejectedValue(null);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: ApplePayServiceDIToken, useValue: { isAvailableForIOS: () => false, isAvailableForWEB: () => false } },
      { provide: TipService, useValue: { watchBasket: () => undefined } },
      { provide: SharedComponentService, useValue: { showTimeModeSelection } },
    ],
  });
  const facade = facadeWith({ validate: (current: Basket) => current, getBillingSchemes: [], ...answers });
  facade.dispatch('AUTHENTICATE', user);
  facade.dispatch('SET_LOCATION', restaurant(101));
  facade.dispatch('SET_BASKET', basketAt(101, basket));
  const goTo = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  const page = TestBed.createComponent(Page).componentInstance;
  page.ionViewWillEnter();
  return { ...facade, page, goTo, showTimeModeSelection };
}

test('asks for a new time until the platform accepts it', async () => {
  const validate = vi.fn().mockReturnValueOnce(refusal(206, 'Too late.')).mockReturnValueOnce(refusal(206, 'Again.'));
  validate.mockReturnValue(basketAt(101, food));
  const { page, showTimeModeSelection } = openPage({ validate, getBasket: basketAt(101, food) });
  await vi.waitFor(() => expect(page.loaded()).toBe(true), 5000);
  expect(showTimeModeSelection.mock.calls.map(([mode, , message]) => [mode, message])).toEqual([
    ['time', 'Too late.'],
    ['time', 'Again.'],
  ]);
});

test('a refused order asks for another time once, and keeps the payments', async () => {
  const validate = vi.fn((current: Basket) => current);
  const getBillingSchemes = [new BillingScheme({ type: 'giftcard' })];
  const { page, dispatch, showTimeModeSelection } = openPage({ validate, getBillingSchemes });
  await vi.waitFor(() => expect(page.loaded()).toBe(true));
  await page.addPaymentMethod('giftcard');
  page.refuse({ num: 206, message: 'Too late.' }, 1);
  await vi.waitFor(() => expect(page.error()).toContain('select a later time'));
  expect(showTimeModeSelection.mock.calls).toEqual([['time', false, 'Too late.']]);
  showTimeModeSelection.mockResolvedValueOnce(true);
  page.refuse({ num: 206, message: 'Too late.' }, 1);
  await vi.waitFor(() => expect(validate).toHaveBeenCalledTimes(2));
  // The dialog saves a chosen time at once, so closing it then keeps that time.
  showTimeModeSelection.mockImplementationOnce(async () => {
    dispatch('SET_BASKET', basketAt(101, { ...food, timemode: 'advance', timewanted: '20270308 17:30' }));
    throw null;
  });
  page.refuse({ num: 206, message: 'Too late.' }, 1);
  await vi.waitFor(() => expect(validate).toHaveBeenCalledTimes(3));
  expect(page.paymentContainers).toHaveLength(1);
});

test.each([
  [218, ['/'], null],
  [211, [], 211],
])('a basket refused with %i opens %j', async (num, goals, error) => {
  const { page, goTo, now } = openPage({ validate: refusal(num), getBasket: basketAt(101, food) });
  await vi.waitFor(() => expect(page.validateError() || now().alertContent).toBeTruthy());
  expect(goTo.mock.calls.map(([address]) => address)).toEqual(goals);
  expect((page.validateError() as { num?: number } | null)?.num ?? null).toBe(error);
});

test.each([
  ['Unable to create order', 2, 'Split payments are currently unavailable', 'colTop'],
  ['Unable to create order', 1, null, 'colTop'],
  ['A valid phone number is required to place this order.', 1, 'A valid phone number', 'phone'],
  ['The card was declined.', 1, null, 'colTop'],
])('shows "%s" for %i payments', (message, payments, alert, place) => {
  const { page, now } = openPage();
  const scrollTo = vi.spyOn(page, 'bringElementIntoView');
  page.refuse({ num: 202, message }, payments);
  expect(scrollTo.mock.calls).toEqual([[place]]);
  expect(page.error()).toBe(message);
  const told = now().alertContent?.description?.join() ?? null;
  expect(told).toEqual(alert && expect.stringContaining(alert));
});

test('removes an expired reward, and does not order before another tap', async () => {
  const reward = new OloReward({ rewardid: 9, reference: '301', externalreference: '301', label: 'Fries' });
  const dearer = basketAt(101, { ...food, total: 3, appliedrewards: [] });
  const multiplePayments = vi.fn();
  const answers = {
    multiplePayments,
    removeReward: dearer,
    getBasket: dearer,
    getLoyaltyRewards: [],
    getPurchasableRewards: { payload: [] },
  };
  const user = member({ phone: '9375550100', firstname: 'Ann', lastname: 'Lee', emailaddress: 'ann@example.com' });
  const { page, dispatch, now } = openPage(answers, { ...food, appliedrewards: [reward] }, user);
  await vi.waitFor(() => expect(page.loaded()).toBe(true));
  dispatch('PUNCHH_USER', { balance: {} });
  await page.checkoutSubmit();
  expect(multiplePayments).not.toHaveBeenCalled();
  expect(now().basket?.total).toBe(3);
  expect(page.notice()).toContain('$3.00');
});

describe('a placed order whose confirmation page can’t be loaded', () => {
  afterEach(() => void vi.useRealTimers());

  test.each([
    ['is shown after the connection is restored', null, [['/order/confirmation']]],
    ['is not shown after the guest has signed out', 'USER_LOGGED_OUT' as const, []],
  ])('%s', async (_, meanwhile, goals) => {
    const code = vi.spyOn(CheckoutConfirmation.prototype, 'fetch').mockRejectedValue(new Error('no module'));
    vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('offline'));
    const multiplePayments = vi.fn(() => new Order({ id: 'o1' }));
    const { page, goTo, dispatch } = openPage({ multiplePayments, createBasket: basketAt(101, { id: 'b2' }) });
    await vi.waitFor(() => expect(page.loaded()).toBe(true));
    const guest = { firstName: 'Bo', lastName: 'Reed', email: 'bo@example.com', phone: '(937) 555 0100' };
    page.checkoutForm()!.patchValue(guest);
    vi.useFakeTimers();
    void page.checkoutSubmit();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(code).toHaveBeenCalledBefore(multiplePayments);
    expect([multiplePayments.mock.calls.length, goTo.mock.calls]).toEqual([1, []]);
    if (meanwhile) dispatch(meanwhile, undefined);
    code.mockResolvedValue(undefined);
    await vi.advanceTimersByTimeAsync(5000);
    expect(goTo.mock.calls).toEqual(goals);
  });
});
