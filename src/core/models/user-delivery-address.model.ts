import { ModelData } from './base.model';
import { AddressBase, DeliveryAddress } from './delivery.model';
import type { GeocodeResult } from './geocode.model';

/** A delivery address that a member saved or a guest entered. */
export class UserDeliveryAddress extends AddressBase {
  distance?: number;
  /** The geocoder's result, once loaded. */
  geocode?: GeocodeResult;

  constructor(data?: ModelData<UserDeliveryAddress> | null) {
    super();
    this.initialize(data);
  }

  /** Whether building, street, city and zip code are the same. */
  equals(other: Pick<UserDeliveryAddress, 'building' | 'streetaddress' | 'city' | 'zipcode'>): boolean {
    return (['building', 'streetaddress', 'city', 'zipcode'] as const).every((field) => this[field] === other[field]);
  }

  toDeliveryAddress(): DeliveryAddress {
    const { id, building, streetaddress, city, zipcode, phonenumber, specialinstructions, latitude, longitude } = this;
    return new DeliveryAddress({
      id,
      building,
      streetaddress,
      city,
      zipcode,
      phonenumber,
      specialinstructions,
      latitude,
      longitude,
    });
  }

  toGeocodeQuery(): string {
    return [this.streetaddress, this.city, this.state, this.zipcode].filter(Boolean).join(', ');
  }

  setDistance(distance: number): void {
    this.distance = distance;
  }
}
