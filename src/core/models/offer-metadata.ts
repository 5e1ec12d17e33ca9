/** The kind and the products of a loyalty offer or reward. */
export interface OfferMetadata {
  /** The kind of offer; may be empty. */
  key: string;
  /** Marks the offer's products in the menu, and identifies it in links; may be empty. */
  keyword: string;
  /** "purchased" for a reward that adds its products to the bag. */
  type?: string;
  /** Chain-wide ids of the products that a "purchased" reward adds. */
  applicable_products: number[];
}

/** Parses the program's JSON. Returns `null` if it is invalid, so that one bad record doesn't break a list. */
export function parseOfferMetadata(text?: string | null): OfferMetadata | null {
  const record = readRecord(text);
  if (!record) return null;
  const { key, keyword, type, applicable_products: lists } = record;
  return {
    key: asText(key),
    keyword: asText(keyword),
    type: asText(type) || undefined,
    applicable_products: Object.values(lists ?? {})
      .flat()
      .map(Number)
      .filter((id) => id > 0),
  };
}

function readRecord(text?: string | null): Record<string, unknown> | null {
  try {
    const record: unknown = JSON.parse(text ?? '');
    return record && typeof record === 'object' && !Array.isArray(record) ? (record as Record<string, unknown>) : null;
  } catch {
    return null;
  }
}

/** Some texts are sent as numbers. */
function asText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
