/** How an item was added to the basket. */
export enum AddMethod {
  PDP = 'pdp',
  CROSS_SELL = 'cross-sell',
  FAVORITES = 'favorites',
  REORDER = 'reorder',
  UPSELL = 'upsell',
  QUICK_ADD = 'quick-add',
  CART = 'cart',
}
