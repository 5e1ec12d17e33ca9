/*
 * Checks which payment schemes are offered and in what order, and which tiles a scheme's accounts
 * turn into. Both functions are pure, so plain fixtures are enough.
 */
import { BillingScheme } from '../models/billing.model';
import { offeredSchemes, tilesOf } from './payment-offer';

const card = new BillingScheme({
  id: 1,
  name: 'Credit Card',
  type: 'creditcard',
  accounts: [
    { accountid: 'full', accounttype: 'creditcard', cardtype: 'Visa', balance: null },
    { accountid: '', accounttype: 'creditcard', cardtype: 'Visa' },
  ],
});
const giftCards = new BillingScheme({
  id: 2,
  name: 'Gift Cards',
  type: 'giftcard',
  accounts: [
    { accountid: 'twelve', accounttype: 'giftcard', balance: { balance: 12 } },
    { accountid: 'empty', accounttype: 'giftcard', balance: { balance: 0 } },
    { accountid: 'five', accounttype: 'giftcard', balance: { balance: 5 } },
  ],
});
const applePay = new BillingScheme({ id: 4, name: 'Apple Pay', type: 'external' });

// Apple Pay is last in the input but comes first in the result. In the third row the name list
// removes scheme 1 and the id list removes scheme 2, which leaves 4.
test.each([
  [true, {}, [4, 1, 2]],
  [false, {}, [1, 2]],
  [true, { excludeBillingSchemesByName: ['Credit Card'], excludeBillingSchemesById: [2] }, [4]],
])('offers what the device (Apple Pay: %s) and the brand %j allow', (hasApplePay, settings, ids) => {
  expect(offeredSchemes([card, giftCards, applePay], settings, hasApplePay).map(({ id }) => id)).toEqual(ids);
});

test('a tile for each account that can pay, and one for a new card', () => {
  const accounts = (scheme: BillingScheme, takesNew = true) =>
    tilesOf(scheme, takesNew).map(({ billingSchemeAccount }) => billingSchemeAccount?.accountid ?? 'new');
  // The card account has no balance and still gets a tile, because its card type is enough.
  expect(accounts(card)).toEqual(['full', 'new']);
  expect(accounts(card, false)).toEqual(['full']);
  // Balances 12, 0 and 5 are sorted to 0, 5, 12, and the empty card is dropped. No `new` follows
  // although `takesNew` is true, because gift card schemes never get that tile.
  expect(accounts(giftCards)).toEqual(['five', 'twelve']);
});
