/** The address of a restaurant (`zip`) or of a delivery (`zipcode`). */
export type PostalAddress = Partial<
  Record<'streetaddress' | 'building' | 'city' | 'state' | 'zip' | 'zipcode', string | null>
>;

/** Returns "12 Oak Ave, Dayton, OH 45402"; `withBuilding` adds "Apt 4" after the street. Omits missing parts. */
export function addressLine(address?: PostalAddress | null, { withBuilding = false } = {}): string {
  const { streetaddress, building, city, state, zip, zipcode } = address ?? {};
  const parts = [[streetaddress, withBuilding && building], [city], [state, zip ?? zipcode]];
  return parts
    .map((words) => words.filter(Boolean).join(' '))
    .filter(Boolean)
    .join(', ');
}
