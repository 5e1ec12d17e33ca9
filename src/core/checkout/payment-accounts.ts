import { BillingScheme } from '../models/billing.model';
import { PaymentBillingAccount, SubmitPayment } from '../models/submit-payment.model';
import { User } from '../models/user.model';
import { toBase64 } from '../util/base64';
import { WalletContact } from './apple-pay';
import { PaymentForm } from './payment-forms';
import { OloPayPayment } from './payment-sdk.base';

/** The type and the last digits of the card that a wallet charges. */
export interface DigitalWallet {
  cardtype: string;
  cardlastfour: string;
}

/** Apple Pay's card data in the platform's format. */
export interface WalletCard {
  cardnumber: string;
  digitalwallet: DigitalWallet;
}

/** The result of Apple Pay's sheet in the phone app. */
interface NativeWalletPayment {
  /** Base64 of a JSON text. */
  paymentData: string;
  paymentMethodDisplayName?: string;
  paymentMethodNetwork?: string;
}

/** The result of Apple Pay's sheet in the browser. */
export interface WebWalletToken {
  paymentData?: unknown;
  paymentMethod?: { displayName?: string; network?: string };
}

type Fields = Record<string, unknown>;

/** Returns the tile's part of the payment in the platform's format. */
function shareOf(form: PaymentForm): Fields {
  const { amount, tipportion, saveonfile = false } = form.getRawValue();
  return { amount, tipportion, saveonfile };
}

/** Converts "1225" or "12/25" to December 2025. Both fields are 0 if the text is invalid. */
export function cardExpiry(expiration?: string | null): Pick<PaymentBillingAccount, 'expiryyear' | 'expirymonth'> {
  const [, month = 0, year = 0] = /^(\d\d)\/?(\d\d)$/.exec(expiration ?? '')?.map(Number) ?? [];
  if (month < 1 || month > 12) return { expiryyear: 0, expirymonth: 0 };
  return { expiryyear: String(year + (year <= 68 ? 2000 : 1900)), expirymonth: String(month) };
}

/** Canadian zip codes contain letters. */
function countryOf(zip?: string | null): string | null {
  if (!zip) return null;
  return /[a-z]/i.test(zip) ? 'CA' : 'US';
}

/** `card`: the data that the hosted fields have returned for the card. */
export function newCardAccount(form: PaymentForm, card: Fields = {}): PaymentBillingAccount {
  const { expiration, zip = null, streetaddress = null, city = null, state = null } = form.getRawValue();
  return new PaymentBillingAccount({
    ...shareOf(form),
    ...cardExpiry(expiration),
    billingmethod: 'creditcard',
    zip,
    country: countryOf(zip),
    streetaddress,
    city,
    state,
    ...card,
  });
}

/** Returns the fields of the account that come from an external card form. */
export function oloPayCard({ id, card }: OloPayPayment): Fields {
  return {
    billingmethod: 'creditcardtoken',
    expiryyear: card.exp_year,
    expirymonth: card.exp_month,
    cardlastfour: card.last4,
    cardtype: card.brand,
    token: id,
  };
}

/** For a saved card or a saved gift card. The latter has no `scheme`. */
export function savedAccount(form: PaymentForm, billingaccountid: string, scheme?: BillingScheme) {
  const { amount, tipportion } = form.getRawValue();
  return new PaymentBillingAccount({
    billingmethod: 'billingaccount',
    billingaccountid,
    amount,
    tipportion,
    ...(scheme && { billingschemeid: scheme.id }),
  });
}

export function newGiftCardAccount(form: PaymentForm, scheme: BillingScheme): PaymentBillingAccount {
  const { cardNumber, pin } = form.getRawValue();
  return new PaymentBillingAccount({
    ...shareOf(form),
    billingmethod: 'storedvalue',
    billingschemeid: scheme.id,
    billingfields: [
      { name: 'number', value: cardNumber },
      { name: 'pin', value: pin },
    ],
  });
}

export function payInStoreAccount(form: PaymentForm): PaymentBillingAccount {
  return new PaymentBillingAccount({ ...shareOf(form), billingmethod: 'cash' });
}

export function applePayAccount(
  form: PaymentForm,
  scheme: BillingScheme,
  card: WalletCard,
  contact?: WalletContact | null,
): PaymentBillingAccount {
  return new PaymentBillingAccount({
    ...card,
    billingmethod: 'digitalwallet',
    amount: form.controls.amount.value,
    billingschemeid: scheme.id,
    zip: contact?.zip ?? null,
  });
}

/** Returns the card data of Apple Pay's payment. Throws if the payment sheet has returned none. */
export function walletCard(payment: unknown, isOnPhone: boolean): WalletCard {
  if (!payment || typeof payment !== 'object') throw new Error('Please pay with the Apple Pay button.');
  return isOnPhone ? nativeWalletCard(payment as NativeWalletPayment) : webWalletCard(payment as WebWalletToken);
}

/** The platform expects the phone's payment data one level deeper than the sheet returns it. */
function nativeWalletCard(payment: NativeWalletPayment): WalletCard {
  const paymentData: unknown = JSON.parse(atob(payment.paymentData));
  return {
    cardnumber: encoded({ paymentData }),
    digitalwallet: digitalWallet(payment.paymentMethodDisplayName, payment.paymentMethodNetwork),
  };
}

function webWalletCard(token: WebWalletToken): WalletCard {
  const { displayName, network } = token.paymentMethod ?? {};
  return { cardnumber: encoded(token), digitalwallet: digitalWallet(displayName, network) };
}

/** Reads the last digits from a name such as "Visa 1234". */
function digitalWallet(displayName = '', network = ''): DigitalWallet {
  return { cardtype: network, cardlastfour: displayName.slice(network.length + 1) };
}

function encoded(value: unknown): string {
  return toBase64(new TextEncoder().encode(JSON.stringify(value)));
}

/** Returns the body of an order paid by a wallet. It has no amount, because the wallet pays the whole total. */
export function applePayBody(order: SubmitPayment) {
  const { usertype, authtoken, contactnumber, firstname, lastname, emailaddress } = order;
  const accounts = order.billingaccounts as (PaymentBillingAccount & { digitalwallet?: DigitalWallet })[];
  const account = accounts.find(
    ({ billingmethod, digitalwallet }) => billingmethod === 'digitalwallet' && digitalwallet,
  );
  const { cardnumber, billingmethod, digitalwallet, billingschemeid, zip } = account ?? {};
  return {
    ...{ usertype, authtoken, contactnumber, firstname, lastname, emailaddress },
    ...{ cardnumber, billingmethod, digitalwallet, billingschemeid, zip },
  };
}

/** Returns the body of an order that was paid before it is placed. */
export function prepaidBody(order: SubmitPayment, form: PaymentForm, user?: User | null) {
  const { payment, prepaiddescription } = form.getRawValue();
  return {
    ...order,
    ...(user ? { authtoken: user.authtoken, usertype: 'user' } : { usertype: 'guest' }),
    billingmethod: 'prepaid',
    gorvel: { payment },
    prepaiddescription,
    prepaidtransactionid: payment?.transactionId,
  };
}
