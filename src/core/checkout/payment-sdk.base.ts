import { Injectable } from '@angular/core';

/** The app's own data of the card. The rest is in the external form. */
export interface OloPayCard {
  cardNumber: string | null;
  ccv: string | null;
  expiry: string | null;
}

/** A card as the external form returns it. */
export interface OloPayPayment {
  object: string;
  id: string;
  card: { exp_year: number; exp_month: number; last4: string; brand: string };
}

/** The external card form for the setting `olopay`. */
export interface PaymentSdk {
  initialize(options: { env?: string }): Promise<unknown>;
  getPaymentMethod(card: OloPayCard): Promise<OloPayPayment>;
}

/** The default without a card form. Brands that have one provide it instead of this class. */
@Injectable({ providedIn: 'root' })
export class PaymentSdkBase implements PaymentSdk {
  async initialize(): Promise<boolean> {
    return false;
  }

  async getPaymentMethod(): Promise<OloPayPayment> {
    throw new Error('There is no form for cards.');
  }
}
