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

/** One way to pay as the checkout offers it: what its tile is made from. */
export class PaymentContainer {
  /** A value of `PaymentType`; of a saved account the `accounttype`. */
  type!: string;
  billingScheme!: BillingScheme;
  /** The saved card or gift card; none for a new one. */
  billingSchemeAccount: BillingAccount | null = null;
  selected = false;
  /** The guest asked for this tile. */
  added = false;
  /** The tile itself, there from its start on. */
  instance?: PaymentMethodBase;

  constructor(data: Pick<PaymentContainer, 'type' | 'billingScheme'> & Partial<PaymentContainer>) {
    Object.assign(this, data);
  }
}

/** What the page tells every tile when one was added, chosen, given up or removed. */
export class PaymentChange {
  constructor(
    readonly changed: PaymentMethodBase | null = null,
    /** The tiles at that moment. */
    readonly list: readonly (PaymentMethodBase | undefined)[] = [],
  ) {}
}
