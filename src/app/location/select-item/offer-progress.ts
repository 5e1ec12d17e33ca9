import { Basket } from '../../../core/models/basket.model';
import { OfferMetadata } from '../../../core/models/offer-metadata';
import { Product } from '../../../core/models/product.model';
import { amountIn, countOf } from '../../shared/offers/offer-products';
import { OfferType } from '../../shared/offers/offer-type';

/** How far the member is with an offer for several items. */
export interface OfferProgress {
  /** How many the offer takes. */
  max: number;
  /** Whether it takes fewer, too. */
  takesFewer: boolean;
  /** How many of its products are in the bag. That may be more than it takes. */
  selected: number;
  left: number;
}

/** Null for an offer that names no number. */
export function offerProgress(offer: OfferMetadata, products: Product[], basket: Basket): OfferProgress | null {
  const takesFewer = offer.key.startsWith('uptox');
  const max = takesFewer || offer.key.startsWith(OfferType.BUNDLE) ? amountIn(offer) : 0;
  if (!max) return null;
  const selected = countOf(products, basket);
  return { max, takesFewer, selected, left: Math.max(0, max - selected) };
}
