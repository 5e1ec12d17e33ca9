import { Injectable } from '@angular/core';
import { Basket } from '../models/basket.model';
import type { WalletHandler } from './apple-pay';
import type { PaymentMethodBase } from './payment-method.base';

/** The wallets that a prepaid provider can start. */
export const PrepaidTrigger = { GooglePay: 'Google Pay', ApplePay: 'Apple Pay' } as const;

/** Takes the money before the order is placed. It fills `payment` and `prepaiddescription` of the tile's form. */
export interface PrepaidProvider {
  initialize(tile: PaymentMethodBase): Promise<unknown>;
  triggerPrepaid(wallet: string): void;
  checkout(basket: Basket, tile: PaymentMethodBase, handler: WalletHandler): Promise<unknown>;
}

/** Draws Google's own buttons into the places that a tile keeps for them. */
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
