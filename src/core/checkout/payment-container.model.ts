import { BillingAccount, BillingScheme } from '../models/billing.model';
import type { PaymentMethodBase } from './payment-method.base';

/** The kinds of payment, as the platform names them. */
export const PaymentType = {
  CreditCard: 'creditcard',
  GiftCard: 'giftcard',
  PayInStore: 'payinstore',
  /** Apple Pay. */
  External: 'external',
  Prepaid: 'prepaid',
} as const;

/** A payment method at the checkout, with the data of its tile. */
export class PaymentContainer {
  /** A value of `PaymentType`, or the `accounttype` of a saved account. */
  type!: string;
  billingScheme!: BillingScheme;
  /** The saved card or gift card; `null` for a new one. */
  billingSchemeAccount: BillingAccount | null = null;
  selected = false;
  /** Whether the guest has added this tile. */
  added = false;
  /** The tile's component, as soon as it exists. */
  instance?: PaymentMethodBase;

  constructor(data: Pick<PaymentContainer, 'type' | 'billingScheme'> & Partial<PaymentContainer>) {
    Object.assign(this, data);
  }
}

/** The event for all tiles after one was added, selected, deselected or removed. */
export class PaymentChange {
  constructor(
    readonly changed: PaymentMethodBase | null = null,
    /** All tiles at the time of the change. */
    readonly list: readonly (PaymentMethodBase | undefined)[] = [],
  ) {}
}
