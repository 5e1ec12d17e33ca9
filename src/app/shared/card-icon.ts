const BRANDS = ['visa', 'mastercard', 'amex', 'discover'];

/** Returns the icon of the card's brand, or `other` if there is none. */
export function cardIcon(cardtype: string | null | undefined, other: string): string {
  const brand = cardtype?.toLowerCase() ?? '';
  return BRANDS.includes(brand) ? `${brand}-24` : other;
}
