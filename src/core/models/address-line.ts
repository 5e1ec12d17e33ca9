/** The address of a restaurant or of a delivery: they name their postal code differently. */
export type PostalAddress = Partial<
  Record<'streetaddress' | 'building' | 'city' | 'state' | 'zip' | 'zipcode', string | null>
>;

/** "12 Oak Ave, Dayton, OH 45402", as far as it is known; with the building "12 Oak Ave Apt 4, …". */
export function addressLine(address?: PostalAddress | null, { withBuilding = false } = {}): string {
  const { streetaddress, building, city, state, zip, zipcode } = address ?? {};
  const parts = [[streetaddress, withBuilding && building], [city], [state, zip ?? zipcode]];
  return parts
    .map((words) => words.filter(Boolean).join(' '))
    .filter(Boolean)
    .join(', ');
}
