/*
 * Lists the ways to pay, with defaults that `scheme` derives from the type.
 */
import type { BillingScheme } from '../ground/records';

/**
 * A gift card can have its balance checked and be saved, a credit card can only be saved, and
 * other types get neither.
 */
const scheme = (id: number, name: string, type: BillingScheme['type']): BillingScheme => ({
  id,
  name,
  type,
  cancheckbalance: type === 'giftcard',
  supportsfulladdresscollection: false,
  supportssaveonfile: type === 'creditcard' || type === 'giftcard',
  billingsettings: [],
  fields: [],
  accounts: [],
});

const cardField = (name: string, label: string, minlength: number, maxlength: number) => ({
  name,
  type: 'text',
  label,
  minlength,
  maxlength,
  isMandatory: true,
});

/**
 * `fields` must follow the spread, or the empty default would replace it.
 */
export const BILLING_SCHEMES: BillingScheme[] = [
  scheme(1, 'Credit Card', 'creditcard'),
  {
    ...scheme(2, "Mapley's Gift Cards", 'giftcard'),
    fields: [cardField('number', 'Card number', 8, 19), cardField('pin', 'PIN', 4, 4)],
  },
  scheme(3, 'Pay In Store', 'payinstore'),
  scheme(4, 'Apple Pay', 'external'),
];
