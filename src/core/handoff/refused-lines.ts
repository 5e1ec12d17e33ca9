import { HandoffMode } from '../models/basket-mode';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { CoreEnvironment } from '../settings/core-environment';

/**
 * Returns the lines whose names are in a message of the platform. Searches for longer names first and removes them, so
 * that "Large Fries Box" doesn't match "Fries".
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

/** Returns the lines that aren't available for this hand-off. Empty if the brand leaves this check to the platform. */
export function unavailableLines(mode: HandoffMode, basket?: Basket | null): BasketProduct[] {
  if (!CoreEnvironment.hideHandoffWhenItemNotSupported) return [];
  const isRefused = ({ categoryProduct }: BasketProduct) => categoryProduct?.unavailablehandoffmodes?.includes(mode);
  return basket?.products.filter(isRefused) ?? [];
}
