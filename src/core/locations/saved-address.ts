import { GeocodeResult } from '../models/geocode.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';

/** Whether a lookup has found the very door of a saved address, and not one of the same name in another place. */
export function leadsTo({ parsedAddress }: GeocodeResult, saved: UserDeliveryAddress): boolean {
  const [number] = (saved.streetaddress ?? '').trim().split(/\s+/);
  const zip = (code?: string | null) => (code ?? '').slice(0, 5);
  return parsedAddress?.number === number && zip(parsedAddress.postal) === zip(saved.zipcode);
}
