import { Dayjs, zonedTime } from '../util/date';
import { ModelData, withModels } from './base.model';
import { HandoffMode, PICKUP_MODES, TimeMode } from './basket-mode';
import { BasketProduct } from './basket-product.model';
import { Discount, Fee, Tax } from './charge.model';
import { OrderCustomField, wantedTimeField } from './custom-field.model';
import { DeliveryAddress, DeliveryStatus } from './delivery.model';
import { OrderBase } from './order.base';
import type { Restaurant } from './restaurant.model';

/** A placed order. */
export class Order extends OrderBase {
  id: string = null!;
  /** The number shown to the guest. */
  oloid: string = null!;
  orderref: string = null!;
  /** "Scheduled", "Pending Manual Fire", "In Progress", "Completed" or "Canceled" */
  status: string | null = null;
  vendorid: number = null!;
  vendorname: string = null!;
  vendorextref: string = null!;
  deliverymode: HandoffMode = null!;
  mode: string | null = null;
  timemode: TimeMode = null!;
  /** May be a string if the restaurant's offset is unknown. The same applies to `readytime`. */
  timeplaced: Dayjs | string | null = null;
  readytime: Dayjs | string | null = null;
  products: BasketProduct[] | null = null;
  unavailableproducts: BasketProduct[] | null = null;
  subtotal: number = null!;
  salestax: number = null!;
  tip: number | null = null;
  total: number = null!;
  customerhandoffcharge: number | null = null;
  discount: number | null = null;
  taxes: Tax[] | null = null;
  discounts: Discount[] | null = null;
  fees?: Fee[] | null;
  deliveryaddress: DeliveryAddress | null = null;
  deliveries: DeliveryStatus[] | null = null;
  customfields: OrderCustomField[] | null = null;
  arrivalstatus: string | null = null;
  iseditable: boolean | null = null;
  hasolopass: boolean | null = null;
  posreferenceresponse: string | null = null;
  billingaccountid: string | null = null;
  billingaccountids: string[] | null = null;
  restaurant?: Restaurant;
  error: unknown = null;
  success: unknown = null;
  /** Whether the order isn't ASAP and its field "timewanted" contains a time, which is then the `readytime`. */
  manualFireAsScheduledTime = false;

  constructor(data?: ModelData<Order> | null) {
    super();
    const record = withModels<Partial<Order>>(data, {
      products: BasketProduct,
      unavailableproducts: BasketProduct,
      taxes: Tax,
      deliveries: DeliveryStatus,
      discounts: Discount,
      customfields: OrderCustomField,
      deliveryaddress: DeliveryAddress,
      fees: Fee,
    });
    const utcoffset = record.restaurant?.utcoffset;
    if (utcoffset != null) {
      for (const key of ['timeplaced', 'readytime'] as const) {
        if (record[key]) record[key] = zonedTime(record[key], utcoffset);
      }
    }
    // An ASAP order may have the time that the guest had chosen before.
    const wanted = record.timemode === 'asap' ? undefined : wantedTimeField(record.customfields);
    const scheduled = zonedTime(wanted?.value, utcoffset);
    if (scheduled) Object.assign(record, { readytime: scheduled, manualFireAsScheduledTime: true });
    this.initialize(record);
  }

  /** Drive-thru doesn't count here, unlike in the basket. */
  isPickup(): boolean {
    return PICKUP_MODES.includes(this.deliverymode) && !this.isDriveThru();
  }

  inASAPMode(): boolean {
    return this.timemode === 'asap' || (this.inManualFireMode() && !this.manualFireAsScheduledTime);
  }

  override inLaterMode(): boolean {
    return super.inLaterMode() || (this.inManualFireMode() && this.manualFireAsScheduledTime);
  }

  isScheduledOrder(): boolean {
    return this.status === 'Scheduled';
  }
}
