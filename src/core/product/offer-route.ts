import { ParamMap, Params } from '@angular/router';
import { findProductByProperty } from '../models/menu-lookups';
import { Restaurant } from '../models/restaurant.model';

/** The parameters of an offer in a product page's URL. */
export interface OfferParams {
  offerId: string | null;
  /** How many items the guest still has to choose, including this one. */
  selectAmount: number;
  /** Above 1, a new item is added twice. */
  addAmount: number;
  /** Ids of the offer's next products. */
  nextProduct: string[];
  /** Whether this is the last of several products. */
  finalProduct: boolean;
  bundle: string | null;
  overrideDefault: boolean;
}

export interface NextRoute {
  path: unknown[];
  queryParams?: Params;
}

export function readOffer(query: ParamMap): OfferParams {
  return {
    offerId: query.get('offerId'),
    selectAmount: Number(query.get('selectAmount')),
    addAmount: Number(query.get('addAmount')),
    nextProduct: query.getAll('nextProduct'),
    finalProduct: !!query.get('finalProduct'),
    bundle: query.get('bundle'),
    overrideDefault: query.get('overrideDefault') === 'true',
  };
}

/** Returns the page to open after an item was added: the offer's next item, or the bag. `null` without an offer. */
export function offerRoute(offer: OfferParams, restaurant: Restaurant): NextRoute | null {
  const { offerId, selectAmount, nextProduct, finalProduct, bundle, overrideDefault } = offer;
  if (!offerId) return null;
  const menu = ['/location', restaurant.slug, 'menu'];
  if (selectAmount > 1) {
    const mark = overrideDefault ? { overrideDefault } : { bundle };
    return {
      path: [...menu, 'select-item', offerId],
      queryParams: { applyOffer: true, selectAmount: selectAmount - 1, ...mark },
    };
  }
  const bag = ['/order', 'my-bag', offerId];
  if (!nextProduct.length && !finalProduct) return { path: bag };
  const [next, ...rest] = nextProduct;
  const product = !finalProduct && next && findProductByProperty('id', Number(next), restaurant.menu);
  if (!product) return { path: bag, queryParams: { applyOffer: true } };
  const { category_slug, slug } = product;
  return {
    path: [...menu, category_slug, slug],
    queryParams: { offerId, ...(rest.length ? { nextProduct: rest } : { finalProduct: true }) },
  };
}
