import { GeocodeResult } from '../models/geocode.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';

/** Whether the geocoder's result has the saved house number and postal code, and so isn't in another city. */
export function matchesAddress({ parsedAddress }: GeocodeResult, saved: UserDeliveryAddress): boolean {
  const [number] = (saved.streetaddress ?? '').trim().split(/\s+/);
  const zip = (code?: string | null) => (code ?? '').slice(0, 5);
  return parsedAddress?.number === number && zip(parsedAddress.postal) === zip(saved.zipcode);
}
