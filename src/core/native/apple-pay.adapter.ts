import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface NativePaymentItem {
  label: string;
  amount: number;
}

/** The content of the phone's payment dialog. */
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

/** Apple Pay on an iPhone. Elsewhere `makePaymentRequest` rejects. */
@Injectable({ providedIn: 'root' })
export class NativeApplePay {
  /** Rejects with a string: "Payment not completed." if the guest closed the dialog. */
  async makePaymentRequest(request: NativePaymentRequest): Promise<NativePaymentResult> {
    try {
      return await plugin.makePaymentRequest(request);
    } catch (failure) {
      throw (failure as Error | null)?.message ?? failure;
    }
  }

  /** Closes the dialog with a success or failure sign. Ignores errors, because the payment is already decided. */
  async completeLastTransaction(status: 'success' | 'failure'): Promise<void> {
    await plugin.completeLastTransaction({ status }).catch(() => undefined);
  }
}
