import { Injectable } from '@angular/core';

/** What the app itself knows of the card; the rest is in the outside form. */
export interface OloPayCard {
  cardNumber: string | null;
  ccv: string | null;
  expiry: string | null;
}

/** A card as the outside form took it. */
export interface OloPayPayment {
  object: string;
  id: string;
  card: { exp_year: number; exp_month: number; last4: string; brand: string };
}

/** The outside form of the setting `olopay`. */
export interface PaymentSdk {
  initialize(options: { env?: string }): Promise<unknown>;
  getPaymentMethod(card: OloPayCard): Promise<OloPayPayment>;
}

/** Takes no card. A brand that has such a form binds it in place of this class. */
@Injectable({ providedIn: 'root' })
export class PaymentSdkBase implements PaymentSdk {
  async initialize(): Promise<boolean> {
    return false;
  }

  async getPaymentMethod(): Promise<OloPayPayment> {
    throw new Error('There is no form for cards.');
  }
}
