import { FormControl, FormGroup, ValidatorFn, Validators } from '@angular/forms';
import { BillingScheme } from '../models/billing.model';
import { invalidCharValidator } from '../util/form.validators';

type Text = FormControl<string | null>;

/** The controls of all kinds of tiles. None contains a credit card number, because the provider hosts that field. */
export interface PaymentControls {
  selected: FormControl<boolean>;
  amount: FormControl<number>;
  /** How much of the amount is tip. */
  tipportion: FormControl<number>;
  saveonfile?: FormControl<boolean>;
  /** The number of a gift card. For a new credit card, only the errors of the hosted field. */
  cardNumber?: Text;
  cvv?: Text;
  pin?: Text;
  expiration?: Text;
  streetaddress?: Text;
  city?: Text;
  state?: Text;
  zip?: Text;
  payment?: FormControl<{ transactionId?: string } | null>;
  prepaiddescription?: Text;
}
export type PaymentForm = FormGroup<PaymentControls>;

/** The page shows this text if fields of a payment are wrong. The fields show the details. */
export const CHECK_FIELDS = 'Please check your payment information and try again.';

/** Five digits, or the six characters of a Canadian code with or without a separator. */
const POSTAL_CODE = /^(\d{5}|[a-z\d]{3}[-|\s]?[a-z\d]{3})$/i;

const text = (...validators: ValidatorFn[]): Text => new FormControl<string | null>(null, validators);
const flag = () => new FormControl(false, { nonNullable: true });
const money = () => new FormControl(0, { nonNullable: true });
const shared = () => ({ selected: flag(), amount: money(), tipportion: money() });

/** For payments without input: a saved card or gift card, in the restaurant, or with Apple Pay. */
export function plainForm(): PaymentForm {
  return new FormGroup<PaymentControls>(shared());
}

/** `usesExternalForm`: an external form contains the whole card, including the expiration date. */
export function newCardForm(scheme: BillingScheme, usesExternalForm = false): PaymentForm {
  const zip = text(Validators.required, Validators.pattern(POSTAL_CODE));
  const form = new FormGroup<PaymentControls>({ ...shared(), saveonfile: flag(), zip });
  if (usesExternalForm) return form;
  form.addControl('cardNumber', text());
  form.addControl('expiration', text(Validators.required, Validators.minLength(4), Validators.maxLength(5)));
  form.addControl('cvv', text());
  if (scheme.supportsfulladdresscollection) {
    form.addControl('streetaddress', text(Validators.required, invalidCharValidator()));
    form.addControl('city', text(Validators.required, invalidCharValidator()));
    form.addControl('state', text(Validators.required));
  }
  return form;
}

export function newGiftCardForm(): PaymentForm {
  const cardNumber = text(Validators.required, Validators.minLength(1), Validators.maxLength(24));
  return new FormGroup<PaymentControls>({ ...shared(), saveonfile: flag(), cardNumber, pin: text() });
}

export function prepaidForm(): PaymentForm {
  const payment = new FormControl<{ transactionId?: string } | null>(null);
  return new FormGroup<PaymentControls>({ ...shared(), payment, prepaiddescription: text() });
}
