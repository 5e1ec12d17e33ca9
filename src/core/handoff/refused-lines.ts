import { HandoffMode } from '../models/basket-mode';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { CoreEnvironment } from '../settings/core-environment';

/**
 * The lines whose product a message of the platform names. Longer names are looked for first, and what they have taken up
 * names nothing else: "Large Fries Box" says nothing about "Fries".
 */
export function linesNamedIn(message: string, lines: BasketProduct[]): BasketProduct[] {
  const names = [...new Set(lines.map(({ name }) => name))].filter((name) => !!name);
  let rest = message;
  const named = names
    .sort((a, b) => b.length - a.length)
    .filter((name) => {
      const isNamed = rest.includes(name);
      rest = rest.replaceAll(name, '\n');
      return isNamed;
    });
  return lines.filter(({ name }) => named.includes(name));
}

/** The lines that the restaurant doesn't hand over in this way. A brand may leave it to the platform to say so. */
export function linesNotFor(mode: HandoffMode, basket?: Basket | null): BasketProduct[] {
  if (!CoreEnvironment.hideHandoffWhenItemNotSupported) return [];
  const isRefused = ({ categoryProduct }: BasketProduct) => categoryProduct?.unavailablehandoffmodes?.includes(mode);
  return basket?.products?.filter(isRefused) ?? [];
}
