/** A member or restaurant with a zip code. */
interface WithZip {
  zipCode?: string | null;
  zip?: string | null;
}

/**
 * Whether the loyalty program is available for the member, the restaurant, or both. All their zip codes must be in the
 * list. If the list is empty or missing, the program is available everywhere. Ignores a missing member or restaurant.
 */
export function isInLoyaltyArea(
  zipCodes: string[] | null | undefined,
  ...addresses: (WithZip | null | undefined)[]
): boolean {
  if (!zipCodes?.length) return true;
  return addresses.every((address) => !address || zipCodes.includes(address.zipCode ?? address.zip ?? ''));
}
