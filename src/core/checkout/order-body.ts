import { PaymentBillingAccount, SubmitPayment } from '../models/submit-payment.model';
import type { WalletContact } from './apple-pay';

/** The guest's contact data from the form. */
export interface ContactValues {
  firstName: string;
  lastName: string;
  email: string;
  phone: string;
  guestoptin: boolean;
}

/** Whether the wallet has passed any contact data. */
export function isContactGiven(contact?: WalletContact | null): contact is WalletContact {
  return Object.values(contact ?? {}).some(Boolean);
}

/** Returns the contact data for the order: from the wallet, or else from the form. */
export function getPaymentUserInfo(form: ContactValues, wallet?: WalletContact | null): WalletContact {
  if (isContactGiven(wallet)) return wallet;
  return {
    firstname: form.firstName,
    lastname: form.lastName,
    emailaddress: form.email,
    contactnumber: form.phone,
  };
}

/** Returns the body of the request that places the order. */
export function orderBody(
  contact: WalletContact,
  accounts: readonly (PaymentBillingAccount | null | undefined)[],
  guestoptin: boolean,
): SubmitPayment {
  return new SubmitPayment({ ...contact, billingaccounts: accounts.filter((account) => !!account), guestoptin });
}
