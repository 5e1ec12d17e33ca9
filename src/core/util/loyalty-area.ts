/** Somebody, or a restaurant, whose zip code counts. */
interface WithZip {
  zipCode?: string | null;
  zip?: string | null;
}

/**
 * Whether the loyalty program is open to these: the member, the chosen restaurant, or both. It runs only where the zip codes of
 * all of them are on the list; without a list it runs everywhere. Who isn't there doesn't count.
 */
export function isInLoyaltyArea(
  zipCodes: string[] | null | undefined,
  ...addresses: (WithZip | null | undefined)[]
): boolean {
  if (!zipCodes?.length) return true;
  return addresses.every((address) => !address || zipCodes.includes(address.zipCode ?? address.zip ?? ''));
}
