import { InjectionToken } from '@angular/core';
import { Basket } from '../models/basket.model';
import type { PaymentMethodBase } from './payment-method.base';

/** What the wallet's sheet tells about the guest. */
export interface WalletContact {
  firstname?: string;
  lastname?: string;
  emailaddress?: string;
  contactnumber?: string;
  zip?: string;
}

/** Places the order with what the wallet gave. The sheet shows success or failure as this promise settles. */
export type WalletHandler = (payment: unknown, contact: WalletContact) => Promise<unknown>;

/** The guest has closed the wallet's sheet. */
export function isCancel(failure: unknown): boolean {
  return failure === 'Payment not completed.' || (failure as { type?: unknown } | null)?.type === 'cancel';
}

/** One payment by Apple Pay. */
export interface ApplePayCheckout {
  /** In the phone app; false while the brand has no merchant identifier. */
  isAvailableForIOS(): boolean;
  /** On the web site; false while the brand has no merchant identifier. */
  isAvailableForWEB(): boolean;
  /**
   * Shows the sheet with the basket's total as it is now. Rejects with whatever went wrong, the handler's failure too; a
   * guest who closes the sheet gives the text "Payment not completed." or a record of the `type` "cancel".
   */
  checkout(basket: Basket, tile: PaymentMethodBase, handler: WalletHandler): Promise<unknown>;
}

/** The checkout screens bind their Apple Pay service to it. */
export const ApplePayServiceDIToken = new InjectionToken<ApplePayCheckout>('ApplePayServiceDIToken');
