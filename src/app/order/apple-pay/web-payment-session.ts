import { WalletContact } from '../../../core/checkout/apple-pay';
import { WebWalletToken } from '../../../core/checkout/payment-accounts';

interface Contact {
  givenName?: string;
  familyName?: string;
  emailAddress?: string;
  phoneNumber?: string;
  postalCode?: string;
}

export interface WebPayment {
  token: WebWalletToken;
  billingContact?: Contact;
  shippingContact?: Contact;
}

/** The browser's sheet. Its events occur in this order, but `oncancel` can occur at any time. */
interface WebPaymentSession {
  onvalidatemerchant: (event: { validationURL: string }) => void;
  onpaymentauthorized: (event: { payment: WebPayment }) => void;
  oncancel: () => void;
  begin(): void;
  abort(): void;
  completeMerchantValidation(merchant: unknown): void;
  completePayment(status: number): void;
}

/** The browser's global `ApplePaySession`. */
export interface WebPaymentSessions {
  readonly STATUS_SUCCESS: number;
  readonly STATUS_FAILURE: number;
  canMakePayments(): boolean;
  supportsVersion(version: number): boolean;
  new (version: number, request: object): WebPaymentSession;
}

export function webContact({ billingContact, shippingContact }: Omit<WebPayment, 'token'>): WalletContact {
  return {
    firstname: billingContact?.givenName,
    lastname: billingContact?.familyName,
    emailaddress: shippingContact?.emailAddress,
    contactnumber: shippingContact?.phoneNumber,
    zip: billingContact?.postalCode,
  };
}
