const BRANDS = ['visa', 'mastercard', 'amex', 'discover'];

/** The icon of the card's brand, or `other` when it has none. */
export function cardIcon(cardtype: string | null | undefined, other: string): string {
  const brand = cardtype?.toLowerCase() ?? '';
  return BRANDS.includes(brand) ? `${brand}-24` : other;
}
