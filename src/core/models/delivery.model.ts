/*
 * Describes where an order is delivered and how its delivery is going. The address fields sit in
 * an abstract base, so that other kinds of address can share them.
 */
import { BaseModel, ModelData } from './base.model';

/** A delivery address. */
export abstract class AddressBase extends BaseModel {
  id = 0;
  building: string | null = null;
  streetaddress: string | null = null;
  city: string | null = null;
  state: string | null = null;
  zipcode: string | null = null;
  phonenumber: string | null = null;
  specialinstructions: string | null = null;
  /**
   * Undefined or null without a position. Compare with null rather than testing truthiness, since
   * 0 is a valid coordinate.
   */
  latitude?: number | null;
  longitude?: number | null;
}

/** The address of a basket or order. */
export class DeliveryAddress extends AddressBase {
  isdefault = true;

  constructor(data?: ModelData<DeliveryAddress> | null) {
    super();
    this.initialize(data);
  }
}

export class DeliveryStatus extends BaseModel {
  id = 0;
  status: string | null = null;
  drivername: string | null = null;
  driverphonenumber: string | null = null;
  deliveryservice: string | null = null;

  constructor(data?: ModelData<DeliveryStatus> | null) {
    super();
    this.initialize(data);
  }
}
