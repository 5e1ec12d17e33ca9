import { Injectable } from '@angular/core';
import { Basket } from '../models/basket.model';
import type { WalletHandler } from './apple-pay';
import type { PaymentMethodBase } from './payment-method.base';

/** The wallets that a prepaid provider can start. */
export const PrepaidTrigger = { GooglePay: 'Google Pay', ApplePay: 'Apple Pay' } as const;

/** Charges the guest before the order is placed. Sets `payment` and `prepaiddescription` in the tile's form. */
export interface PrepaidProvider {
  initialize(tile: PaymentMethodBase): Promise<unknown>;
  triggerPrepaid(wallet: string): void;
  checkout(basket: Basket, tile: PaymentMethodBase, handler: WalletHandler): Promise<unknown>;
}

/** Shows Google's own buttons in the elements that a tile provides. */
export interface GooglePayProvider {
  setUpGooglePay(holders: readonly HTMLElement[], onClick: () => void): void;
}

/** For a brand without prepaid payments. */
@Injectable({ providedIn: 'root' })
export class NullPrepaidProvider implements PrepaidProvider {
  async initialize(): Promise<void> {}
  triggerPrepaid(): void {}
  async checkout(): Promise<void> {}
}

@Injectable({ providedIn: 'root' })
export class NullGooglePayProvider implements GooglePayProvider {
  setUpGooglePay(): void {}
}
