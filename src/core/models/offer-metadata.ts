/** What the loyalty program says of an offer or reward beside its texts: what it is, and which products it is about. */
export interface OfferMetadata {
  /** The kind of offer; empty when it has none. */
  key: string;
  /** Marks the offer's products in the menu, and names it in links; empty when it has none. */
  keyword: string;
  /** "purchased" for a reward that brings its products into the bag. */
  type?: string;
  /** Chain ids of those products. */
  applicable_products: number[];
}

/** Reads the program's text. Whatever can't be read says nothing, so one bad record spoils no list. */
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

/** Some are written as numbers. */
function asText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
