import { Basket } from '../../../core/models/basket.model';
import { OfferMetadata } from '../../../core/models/offer-metadata';
import { Product } from '../../../core/models/product.model';
import { amountIn, countOf } from '../../shared/offers/offer-products';
import { OfferType } from '../../shared/offers/offer-type';

/** The member's progress with an offer for several items. */
export interface OfferProgress {
  /** How many items the offer needs. */
  max: number;
  /** Whether the offer accepts fewer items, too. */
  takesFewer: boolean;
  /** How many of the offer's products are in the basket. May be more than needed. */
  selected: number;
  left: number;
}

/** Returns the progress with a bundle, or an offer for up to several items; `null` for other offers. */
export function offerProgress(offer: OfferMetadata, products: Product[], basket: Basket): OfferProgress | null {
  const takesFewer = offer.key.startsWith('uptox');
  const max = takesFewer || offer.key.startsWith(OfferType.BUNDLE) ? amountIn(offer) : 0;
  if (!max) return null;
  const selected = countOf(products, basket);
  return { max, takesFewer, selected, left: Math.max(0, max - selected) };
}
