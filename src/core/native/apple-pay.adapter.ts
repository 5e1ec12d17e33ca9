import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface NativePaymentItem {
  label: string;
  amount: number;
}

/** What the phone's sheet asks for and shows. */
export interface NativePaymentRequest {
  items: NativePaymentItem[];
  shippingMethods: unknown[];
  merchantIdentifier?: string | null;
  currencyCode: string;
  countryCode: string;
  shippingAddressRequirement: string[];
  billingAddressRequirement: string[];
  supportedNetworks: string[];
  merchantCapabilities: string[];
}

export interface NativePaymentResult {
  /** Base64 of a JSON text. */
  paymentData: string;
  paymentMethodDisplayName?: string;
  paymentMethodNetwork?: string;
  billingNameFirst?: string;
  billingNameLast?: string;
  billingPostalCode?: string;
  shippingEmailAddress?: string;
  shippingPhoneNumber?: string;
}

interface ApplePayPlugin {
  makePaymentRequest(request: NativePaymentRequest): Promise<NativePaymentResult>;
  completeLastTransaction(outcome: { status: 'success' | 'failure' }): Promise<void>;
}

const plugin = registerPlugin<ApplePayPlugin>('ApplePay');

/** The sheet of Apple Pay in the phone app. Elsewhere every request fails. */
@Injectable({ providedIn: 'root' })
export class NativeApplePay {
  /** Fails with a text; "Payment not completed." when the guest has closed the sheet. */
  async makePaymentRequest(request: NativePaymentRequest): Promise<NativePaymentResult> {
    try {
      return await plugin.makePaymentRequest(request);
    } catch (failure) {
      throw (failure as Error | null)?.message ?? failure;
    }
  }

  /** Closes the sheet with its tick mark or with its regrets. By now the payment is decided: nothing here can fail it. */
  async completeLastTransaction(status: 'success' | 'failure'): Promise<void> {
    await plugin.completeLastTransaction({ status }).catch(() => undefined);
  }
}
