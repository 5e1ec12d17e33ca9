import { BillingScheme } from '../models/billing.model';
import { Settings } from '../settings/settings';
import { PaymentContainer, PaymentType } from './payment-container.model';

const APPLE_PAY = 'Apple Pay';

/** Returns the ways to pay that this app and this device support, Apple Pay first. */
export function offeredSchemes(
  schemes: readonly BillingScheme[],
  { excludeBillingSchemesByName, excludeBillingSchemesById }: Settings,
  hasApplePay: boolean,
): BillingScheme[] {
  const isNamed = (list: unknown, value: unknown) => Array.isArray(list) && list.includes(value);
  const offered = schemes.filter(
    ({ id, name }) =>
      !isNamed(excludeBillingSchemesByName, name) &&
      !isNamed(excludeBillingSchemesById, id) &&
      (name !== APPLE_PAY || hasApplePay),
  );
  return [...offered.filter(({ name }) => name === APPLE_PAY), ...offered.filter(({ name }) => name !== APPLE_PAY)];
}

/** Whether guests can enter a new card. Some deployments have no service for that. */
export function hasCardFields({ pciProxyJs, oloCheckoutJs, olopay }: Settings): boolean {
  return !!(pciProxyJs || oloCheckoutJs || olopay);
}

/**
 * Returns tiles for the saved accounts that can pay, the lowest balance first, and with `takesNew` one for a new
 * account. A button adds new gift cards instead.
 */
export function tilesOf(scheme: BillingScheme, takesNew: boolean): PaymentContainer[] {
  const saved = [...scheme.accounts]
    .sort((one, other) => (one.balance?.balance ?? 0) - (other.balance?.balance ?? 0))
    .filter(({ accountid, cardtype, balance }) => accountid && (cardtype || (balance?.balance ?? 0) > 0))
    .map(
      (account) =>
        new PaymentContainer({ type: account.accounttype, billingScheme: scheme, billingSchemeAccount: account }),
    );
  const canAddNew = takesNew && scheme.type !== PaymentType.GiftCard;
  return canAddNew ? [...saved, new PaymentContainer({ type: scheme.type, billingScheme: scheme })] : saved;
}

type Payment = Pick<PaymentContainer, 'type' | 'billingSchemeAccount'>;

/** Whether both are the same saved account, or new payments of the same type. */
export function isSamePayment(one: Payment, other: Payment): boolean {
  return one.type === other.type && one.billingSchemeAccount?.accountid === other.billingSchemeAccount?.accountid;
}
