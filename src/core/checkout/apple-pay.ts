import { InjectionToken } from '@angular/core';
import { Basket } from '../models/basket.model';
import type { PaymentMethodBase } from './payment-method.base';

/** The guest's contact data, from a wallet or from the form. */
export interface WalletContact {
  firstname?: string;
  lastname?: string;
  emailaddress?: string;
  contactnumber?: string;
  zip?: string;
}

/** Places the order with the wallet's payment. The payment sheet shows the outcome of the promise. */
export type WalletHandler = (payment: unknown, contact: WalletContact) => Promise<unknown>;

/** Whether the guest has closed the payment sheet. */
export function isCancel(failure: unknown): boolean {
  return failure === 'Payment not completed.' || (failure as { type?: unknown } | null)?.type === 'cancel';
}

/** Payment by Apple Pay. */
export interface ApplePayCheckout {
  /** Whether Apple Pay is available in the phone app. */
  isAvailableForIOS(): boolean;
  /** Whether Apple Pay is available on the web site, in this browser. */
  isAvailableForWEB(): boolean;
  /**
   * Shows the payment sheet with the basket's current total. Rejects with any failure, also the handler's. If the guest
   * closes the sheet, rejects with "Payment not completed." or a record of the `type` "cancel".
   */
  checkout(basket: Basket, tile: PaymentMethodBase, handler: WalletHandler): Promise<unknown>;
}

/** Token for the brand's Apple Pay service. */
export const ApplePayServiceDIToken = new InjectionToken<ApplePayCheckout>('ApplePayServiceDIToken');
