import { BasketProduct } from '../models/basket-product.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { orderedLines } from './order-words';

/** Returns the favourite with the same restaurant, lines and options as the order. Ignores the quantity of a line. */
export function associatedFavorite(order: Order, favorites?: FavoriteOrder[] | null): FavoriteOrder | undefined {
  const wanted = contentOf(order.vendorid, orderedLines(order));
  return favorites?.find(({ vendorid, products }) => contentOf(vendorid, products) === wanted);
}

/** Returns the same text however lines and options are sorted. */
function contentOf(vendorid: number, lines: BasketProduct[]): string {
  const texts = lines.map(({ name, choices }) => {
    const options = choices.map((choice) => JSON.stringify([choice.name, choice.quantity]));
    return JSON.stringify([name, options.sort()]);
  });
  return JSON.stringify([vendorid, texts.sort()]);
}
