import { Dayjs, nowAt, offsetPrefix } from '../util/date';
import { BaseModel } from './base.model';
import { BasketMode } from './basket-mode';
import type { Fee } from './charge.model';
import type { Restaurant } from './restaurant.model';

/** What a basket and the order that is made of it tell alike. */
export abstract class OrderBase extends BaseModel {
  abstract deliverymode: string;
  abstract timemode: string;
  abstract salestax: number;
  abstract fees?: Fee[] | null;
  abstract restaurant?: Restaurant;

  getDeliveryMode(): string {
    return this.deliverymode;
  }

  isDelivery(): boolean {
    return this.isDispatch() || this.isInHouseDelivery();
  }

  isInHouseDelivery(): boolean {
    return this.deliverymode === BasketMode.MODE_DELIVERY;
  }

  isDispatch(): boolean {
    return this.deliverymode === BasketMode.MODE_DISPATCH;
  }

  isInStorePickup(): boolean {
    return this.deliverymode === BasketMode.MODE_PICKUP;
  }

  isCurbside(): boolean {
    return this.deliverymode === BasketMode.MODE_CURBSIDE;
  }

  isDriveThru(): boolean {
    return this.deliverymode === BasketMode.MODE_DRIVE_THRU;
  }

  isDineIn(): boolean {
    return this.deliverymode === 'dinein';
  }

  inLaterMode(): boolean {
    return this.timemode === 'advance' || this.timemode === BasketMode.LATER;
  }

  inManualFireMode(): boolean {
    return this.timemode === 'manualfire';
  }

  getTaxesAndFeesTotal(): number {
    return (this.fees ?? []).reduce((sum, fee) => sum + fee.amount, this.salestax ?? 0);
  }

  /** Now on the restaurant's clock. */
  getCurrentTime(): Dayjs {
    return nowAt(this.restaurant?.utcoffset);
  }

  generateOffsetPrefix(utcoffset: number): string {
    return offsetPrefix(utcoffset);
  }
}
