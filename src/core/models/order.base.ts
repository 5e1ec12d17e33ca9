import { Dayjs, nowAt, offsetPrefix } from '../util/date';
import { BaseModel } from './base.model';
import { HANDOFF_KINDS, HandoffMode, TimeMode } from './basket-mode';
import type { Fee } from './charge.model';
import type { Restaurant } from './restaurant.model';

/** Shared by a basket and its order. */
export abstract class OrderBase extends BaseModel {
  abstract deliverymode: HandoffMode;
  abstract timemode: TimeMode;
  abstract salestax: number;
  abstract fees?: Fee[] | null;
  abstract restaurant?: Restaurant;

  /** Reads a mode that this app doesn't know as a pickup, because guests can ask for the food at the restaurant. */
  override initialize(data?: object | null): void {
    super.initialize(data);
    if (this.deliverymode && !(this.deliverymode in HANDOFF_KINDS)) this.deliverymode = 'pickup';
  }

  getDeliveryMode(): HandoffMode {
    return this.deliverymode;
  }

  isDelivery(): boolean {
    return HANDOFF_KINDS[this.deliverymode] === 'delivery';
  }

  isInHouseDelivery(): boolean {
    return this.deliverymode === 'delivery';
  }

  isDispatch(): boolean {
    return this.deliverymode === 'dispatch';
  }

  isInStorePickup(): boolean {
    return this.deliverymode === 'pickup';
  }

  isCurbside(): boolean {
    return this.deliverymode === 'curbside';
  }

  isDriveThru(): boolean {
    return this.deliverymode === 'drivethru';
  }

  isDineIn(): boolean {
    return this.deliverymode === 'dinein';
  }

  inLaterMode(): boolean {
    return this.timemode === 'advance' || this.timemode === 'later';
  }

  inManualFireMode(): boolean {
    return this.timemode === 'manualfire';
  }

  getTaxesAndFeesTotal(): number {
    return (this.fees ?? []).reduce((sum, fee) => sum + Number(fee.amount), Number(this.salestax));
  }

  /** Now, in the restaurant's time zone, or in the device's if the restaurant is unknown. */
  getCurrentTime(): Dayjs {
    return nowAt(this.restaurant?.utcoffset);
  }

  generateOffsetPrefix(utcoffset: number): string {
    return offsetPrefix(utcoffset);
  }
}
