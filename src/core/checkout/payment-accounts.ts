import { BillingScheme } from '../models/billing.model';
import { PaymentBillingAccount, SubmitPayment } from '../models/submit-payment.model';
import { User } from '../models/user.model';
import { toBase64 } from '../util/base64';
import { WalletContact } from './apple-pay';
import { PaymentForm } from './payment-forms';
import { OloPayPayment } from './payment-sdk.base';

/** The card that a wallet charges, as its sheet names it. */
export interface DigitalWallet {
  cardtype: string;
  cardlastfour: string;
}

/** What Apple Pay gives, made ready for the platform. */
export interface WalletCard {
  cardnumber: string;
  digitalwallet: DigitalWallet;
}

/** The sheet's answer in the phone app. */
interface NativeWalletPayment {
  /** Base64 of a JSON text. */
  paymentData: string;
  paymentMethodDisplayName?: string;
  paymentMethodNetwork?: string;
}

/** The sheet's answer in the browser. */
export interface WebWalletToken {
  paymentData?: unknown;
  paymentMethod?: { displayName?: string; network?: string };
}

type Fields = Record<string, unknown>;

/** The share of a tile, in the platform's words. */
function shareOf(form: PaymentForm): Fields {
  const { amount, tipportion, saveonfile = false } = form.getRawValue();
  return { amount, tipportion, saveonfile };
}

/** "1225" or "12/25" is December 2025. Both are 0 when that is no date. */
export function cardExpiry(expiration?: string | null): Pick<PaymentBillingAccount, 'expiryyear' | 'expirymonth'> {
  const [, month = 0, year = 0] = /^(\d\d)\/?(\d\d)$/.exec(expiration ?? '')?.map(Number) ?? [];
  if (month < 1 || month > 12) return { expiryyear: 0, expirymonth: 0 };
  return { expiryyear: String(year + (year <= 68 ? 2000 : 1900)), expirymonth: String(month) };
}

/** Canadian codes have letters. */
function countryOf(zip?: string | null): string | null {
  if (!zip) return null;
  return /[a-z]/i.test(zip) ? 'CA' : 'US';
}

/** `card`: what the outside fields gave in place of the card. */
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

/** The part of the account that an outside card form fills in. */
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

/** For a saved card, and without its scheme for a saved gift card. */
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

/** Throws without a payment, because only the wallet's own button can pay. */
export function walletCard(payment: unknown, isOnPhone: boolean): WalletCard {
  if (!payment || typeof payment !== 'object') throw new Error('Please pay with the Apple Pay button.');
  return isOnPhone ? nativeWalletCard(payment as NativeWalletPayment) : webWalletCard(payment as WebWalletToken);
}

/** The platform reads the payment data of the phone's sheet one level deeper than the sheet gives it. */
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

/** "Visa 1234" of the network "Visa" ends in 1234. */
function digitalWallet(displayName = '', network = ''): DigitalWallet {
  return { cardtype: network, cardlastfour: displayName.slice(network.length + 1) };
}

function encoded(value: unknown): string {
  return toBase64(new TextEncoder().encode(JSON.stringify(value)));
}

/** The body of an order that a wallet pays; it names no amount, the whole total is charged. */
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

/** The body of an order that has been paid before it is placed. */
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
