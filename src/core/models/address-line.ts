/** A restaurant, or a door to which food is brought: they name their postal code differently. */
export type Place = Partial<Record<'streetaddress' | 'building' | 'city' | 'state' | 'zip' | 'zipcode', string | null>>;

/** "12 Oak Ave, Dayton, OH 45402", as far as it is known; with the building "12 Oak Ave Apt 4, …". */
export function addressLine(place?: Place | null, { withBuilding = false } = {}): string {
  const { streetaddress, building, city, state, zip, zipcode } = place ?? {};
  const parts = [[streetaddress, withBuilding && building], [city], [state, zip ?? zipcode]];
  return parts
    .map((words) => words.filter(Boolean).join(' '))
    .filter(Boolean)
    .join(', ');
}
