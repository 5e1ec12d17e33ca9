import { BillingScheme } from '../models/billing.model';
import { SubmitPayment } from '../models/submit-payment.model';
import {
  applePayAccount,
  applePayBody,
  cardExpiry,
  newCardAccount,
  newGiftCardAccount,
  savedAccount,
  walletCard,
} from './payment-accounts';
import { newCardForm, newGiftCardForm, PaymentForm, plainForm } from './payment-forms';

const scheme = new BillingScheme({ id: 7, supportsfulladdresscollection: true });
const fill = (form: PaymentForm, values: Parameters<PaymentForm['patchValue']>[0]) => {
  form.patchValue({ amount: 12.5, tipportion: 2, ...values });
  return form;
};

test.each<[string, object]>([
  ['1225', { expiryyear: '2025', expirymonth: '12' }],
  ['01/29', { expiryyear: '2029', expirymonth: '1' }],
  ['0170', { expiryyear: '1970', expirymonth: '1' }],
  ['1325', { expiryyear: 0, expirymonth: 0 }],
  ['', { expiryyear: 0, expirymonth: 0 }],
])('reads the expiration "%s"', (text, expected) => {
  expect(cardExpiry(text)).toEqual(expected);
});

test('a new card is sent as aliases, with the address that the scheme requires', () => {
  const typed = { expiration: '0129', zip: 'K1A-0B1', streetaddress: '1 Elm', city: 'Ottawa', state: 'ON' };
  const account = newCardAccount(fill(newCardForm(scheme), typed), { cardnumber: 'cc-1', cvv: 'cvv-1' });
  expect(account).toMatchObject({
    ...{ billingmethod: 'creditcard', cardnumber: 'cc-1', cvv: 'cvv-1', expiryyear: '2029', expirymonth: '1' },
    ...{ zip: 'K1A-0B1', country: 'CA', streetaddress: '1 Elm', city: 'Ottawa', state: 'ON' },
    ...{ amount: 12.5, tipportion: 2, saveonfile: false },
  });
});

test('a new gift card is sent with number and PIN, a saved account only with its id', () => {
  const entered = newGiftCardAccount(fill(newGiftCardForm(), { cardNumber: '60091250', pin: '1234' }), scheme);
  expect(entered).toMatchObject({ billingmethod: 'storedvalue', billingschemeid: 7, amount: 12.5, tipportion: 2 });
  expect(entered.billingfields.map(({ name, value }) => `${name} ${value}`)).toEqual(['number 60091250', 'pin 1234']);
  const saved = savedAccount(fill(plainForm(), {}), 'acc-1');
  expect(saved).toMatchObject({ billingmethod: 'billingaccount', billingaccountid: 'acc-1', billingschemeid: null });
});

test('Apple Pay returns the same kind of account on a phone and in a browser', () => {
  const decoded = (text: string) =>
    JSON.parse(new TextDecoder().decode(Uint8Array.from(atob(text), (c) => c.charCodeAt(0))));
  const native = walletCard({ paymentData: btoa('{"data":"x"}') }, true);
  expect([decoded(native.cardnumber), native.digitalwallet]).toEqual([
    { paymentData: { data: 'x' } },
    { cardtype: '', cardlastfour: '' },
  ]);
  const token = {
    paymentData: { data: 'x' },
    paymentMethod: { displayName: 'Visa 1234', network: 'Visa', name: 'Zoë ★' },
  };
  const web = walletCard(token, false);
  expect(decoded(web.cardnumber)).toEqual(token);

  const account = applePayAccount(fill(plainForm(), {}), scheme, web, { zip: '45402' });
  const order = new SubmitPayment({ firstname: 'Ann', billingaccounts: [account] });
  order.authtoken = 'tk';
  expect(applePayBody(order)).toMatchObject({
    ...{ firstname: 'Ann', authtoken: 'tk', usertype: 'guest', billingmethod: 'digitalwallet', billingschemeid: 7 },
    ...{ cardnumber: web.cardnumber, digitalwallet: { cardtype: 'Visa', cardlastfour: '1234' }, zip: '45402' },
  });
});
