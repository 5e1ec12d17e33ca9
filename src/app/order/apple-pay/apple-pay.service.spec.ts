/*
 * Tests payments by Apple Pay in the browser and in the phone app, without a real sheet or
 * merchant service. `prepare` sets the environment, puts the fake `Sheet` on `window` and returns
 * the service with a `pay` function that starts a checkout. A test then plays the guest: it calls
 * the sheet's event handlers through `Sheet.last`, or lets the phone's fake answer, and checks how
 * both the sheet and the promise end. The tests share `Environment` and `window`, so `prepare`
 * sets its values anew each time.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { PlatformClient } from '../../../core/api/platform-client.service';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Basket } from '../../../core/models/basket.model';
import { NativeApplePay } from '../../../core/native/apple-pay.adapter';
import { Environment } from '../../settings/environment';
import { ApplePayModule } from './apple-pay.module';
import { ApplePayService } from './apple-pay.service';

/**
 * The rows add up to the total: 10 - 2 + 0.1 + 1 + 0.9 = 10.
 */
const basket = new Basket({
  ...{
    id: 'b1',
    subtotal: 10,
    discount: 2,
    coupon: { couponcode: 'HALF' },
    fees: [{ description: 'Bag', amount: 0.1 }],
  },
  tip: 1,
  salestax: 0.9,
  total: 10,
});
const LINES = ['subtotal 10', 'Promo "HALF" -2', 'Bag 0.1', 'Tip 1', 'Tax 0.9'];
const asText = ({ label, amount }: { label: string; amount: number }) => `${label} ${amount}`;
const refused = new Error('No.');

/** Simulates the browser's sheet, whose events the tests emit. */
class Sheet {
  static STATUS_SUCCESS = 0;
  static STATUS_FAILURE = 1;
  static canMakePayments = () => true;
  /**
   * Supports no version above 6, so the service has to choose 6.
   */
  static supportsVersion = (version: number) => version <= 6;
  /**
   * The sheet created most recently. The service doesn't hand out its session, so the tests reach
   * it here.
   */
  static last: Sheet;
  completePayment = vi.fn();
  completeMerchantValidation = vi.fn();
  abort = vi.fn();
  begin = vi.fn();
  onvalidatemerchant!: (event: object) => void;
  onpaymentauthorized!: (event: object) => void;
  oncancel!: () => void;

  constructor(
    readonly version: number,
    readonly request: { lineItems: []; total: { label: string; amount: number } },
  ) {
    Sheet.last = this;
  }
}

function prepare({ isPhone = false, merchant = {} as unknown } = {}) {
  // The platform below is `ios` in both cases, so `isMobileApp` decides between the phone's sheet
  // and the browser's.
  Object.assign(Environment, { merchantIdentifier: 'merchant.house', isMobileApp: isPhone });
  Object.assign(window, { ApplePaySession: Sheet });
  const phone = {
    makePaymentRequest: vi.fn(async () => ({ billingNameFirst: 'Ann' })),
    completeLastTransaction: vi.fn(),
  };
  const send = vi.fn(async () => {
    // An `Error` as `merchant` makes the request for the merchant session fail.
    if (merchant instanceof Error) throw merchant;
    return merchant;
  });
  TestBed.configureTestingModule({
    imports: [ApplePayModule.forRoot(['visa'], "Mapley's")],
    providers: [
      { provide: NativeApplePay, useValue: phone },
      { provide: Platform, useValue: { is: (name: string) => name === 'ios' } },
      { provide: AppStateActions, useValue: {} },
      { provide: PlatformClient, useValue: { send } },
    ],
  });
  const service = TestBed.inject(ApplePayService);
  const pay = (handler = vi.fn(async () => 'placed')) => ({
    handler,
    outcome: service.checkout(basket, null!, handler),
  });
  return { service, phone, pay };
}

afterEach(() => {
  Reflect.deleteProperty(window, 'ApplePaySession');
});

test('the browser’s sheet shows the current total, and succeeds only after the order is placed', async () => {
  const { pay } = prepare({ merchant: { id: 'm1' } });
  const { handler, outcome } = pay();
  // Available without waiting, because `checkout` creates the sheet before it awaits anything.
  const { last: sheet } = Sheet;
  expect([sheet.version, ...sheet.request.lineItems.map(asText)]).toEqual([6, ...LINES]);
  expect(sheet.request.total).toEqual({ label: "Mapley's", amount: 10 });
  sheet.onvalidatemerchant({ validationURL: 'https://wallet.example' });
  await vi.waitFor(() => expect(sheet.completeMerchantValidation).toHaveBeenCalledWith({ id: 'm1' }));
  const billingContact = { givenName: 'Ann', postalCode: '45402' };
  sheet.onpaymentauthorized({ payment: { token: 'tk', billingContact } });
  expect(await outcome).toBe('placed');
  expect(handler).toHaveBeenCalledWith('tk', expect.objectContaining({ firstname: 'Ann', zip: '45402' }));
  expect(sheet.completePayment).toHaveBeenCalledExactlyOnceWith(Sheet.STATUS_SUCCESS);
});

test('a failed order fails in the sheet, and a closed sheet rejects', async () => {
  // The refused merchant matters only to the last payment here, because the first two don't ask
  // for validation.
  const { pay } = prepare({ merchant: refused });
  const order = pay(vi.fn().mockRejectedValue(refused));
  Sheet.last.onpaymentauthorized({ payment: { token: 'tk' } });
  await expect(order.outcome).rejects.toBe(refused);
  expect(Sheet.last.completePayment).toHaveBeenCalledExactlyOnceWith(Sheet.STATUS_FAILURE);

  const closed = pay().outcome;
  Sheet.last.oncancel();
  await expect(closed).rejects.toMatchObject({ type: 'cancel' });

  const unknownMerchant = pay().outcome;
  Sheet.last.onvalidatemerchant({ validationURL: 'https://wallet.example' });
  await expect(unknownMerchant).rejects.toBe(refused);
  expect(Sheet.last.abort).toHaveBeenCalled();
});

test('the phone’s sheet shows the same amounts, and also waits for the order', async () => {
  const { phone, pay } = prepare({ isPhone: true });
  await pay().outcome;
  const [[request]] = phone.makePaymentRequest.mock.calls as unknown as [[{ items: []; merchantIdentifier: string }]];
  // The phone's request has no separate total, so the total comes last in the list.
  expect(request.items.map(asText)).toEqual([...LINES, "Mapley's 10"]);
  await expect(pay(vi.fn().mockRejectedValue(refused)).outcome).rejects.toBe(refused);
  // One result for each payment: the first order was placed, the second refused.
  expect(phone.completeLastTransaction.mock.calls).toEqual([['success'], ['failure']]);
});

test('Apple Pay is offered only where it works', () => {
  const { service } = prepare();
  const offers = () => [service.isAvailableForWEB(), service.isAvailableForIOS()];
  expect(offers()).toEqual([true, false]);
  // The service reads `Environment` at each call, so the changed settings need no new instance.
  Environment.isMobileApp = true;
  expect(offers()).toEqual([false, true]);
  // Only the phone app needs a merchant id in its settings. On the web, the platform provides the merchant.
  Environment.merchantIdentifier = null;
  expect(offers()).toEqual([false, false]);
  Environment.isMobileApp = false;
  expect(offers()).toEqual([true, false]);
});
