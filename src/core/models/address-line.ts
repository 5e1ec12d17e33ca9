/** The address of a restaurant (`zip`) or of a delivery (`zipcode`). */
export type PostalAddress = Partial<
  Record<'streetaddress' | 'building' | 'city' | 'state' | 'zip' | 'zipcode', string | null>
>;

/** Returns "12 Oak Ave, Dayton, OH 45402" without missing parts; with the building "12 Oak Ave Apt 4, …". */
export function addressLine(address?: PostalAddress | null, { withBuilding = false } = {}): string {
  const { streetaddress, building, city, state, zip, zipcode } = address ?? {};
  const parts = [[streetaddress, withBuilding && building], [city], [state, zip ?? zipcode]];
  return parts
    .map((words) => words.filter(Boolean).join(' '))
    .filter(Boolean)
    .join(', ');
}
