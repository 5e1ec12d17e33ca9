import { GeocodeResult } from '../models/geocode.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';

/** Whether the geocoder has found the saved address, and not the same street in another city. */
export function matchesAddress({ parsedAddress }: GeocodeResult, saved: UserDeliveryAddress): boolean {
  const [number] = (saved.streetaddress ?? '').trim().split(/\s+/);
  const zip = (code?: string | null) => (code ?? '').slice(0, 5);
  return parsedAddress?.number === number && zip(parsedAddress.postal) === zip(saved.zipcode);
}
