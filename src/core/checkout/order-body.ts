import { PaymentBillingAccount, SubmitPayment } from '../models/submit-payment.model';
import type { WalletContact } from './apple-pay';

/** What the guest has filled in about herself. */
export interface ContactValues {
  firstName: string;
  lastName: string;
  email: string;
  phone: string;
  guestoptin: boolean;
}

/** A wallet may be set to tell nothing. */
export function isContactGiven(contact?: WalletContact | null): contact is WalletContact {
  return Object.values(contact ?? {}).some(Boolean);
}

/** Who gets the order: a guest as her wallet names her, everybody else as the form does. */
export function getPaymentUserInfo(form: ContactValues, wallet?: WalletContact | null): WalletContact {
  if (isContactGiven(wallet)) return wallet;
  return {
    firstname: form.firstName,
    lastname: form.lastName,
    emailaddress: form.email,
    contactnumber: form.phone,
  };
}

/** The request that turns the basket into an order. */
export function orderBody(
  contact: WalletContact,
  accounts: readonly (PaymentBillingAccount | null | undefined)[],
  guestoptin: boolean,
): SubmitPayment {
  return new SubmitPayment({ ...contact, billingaccounts: accounts.filter((account) => !!account), guestoptin });
}
