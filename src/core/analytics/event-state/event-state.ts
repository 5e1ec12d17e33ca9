import {
  AccountCreatedEvent,
  AccountLoginEvent,
  AccountUpdatedEvent,
  AddedToBasketEvent,
  CartViewedEvent,
  CheckoutClickedEvent,
  CheckoutConversionEvent,
  DiscountAddedEvent,
  GenericTrackingEvent,
  LocationSearchedEvent,
  MenuViewedEvent,
  OrderCancelledEvent,
  PageViewedEvent,
  ProductClickedEvent,
  ProductImpressionEvent,
  ProductViewedEvent,
  RemovedFromBasketEvent,
  StartOrderEvent,
  StoreViewedEvent,
} from './event.models';

/** The last event of each kind in this run. Nothing of it is kept for the next one. */
export interface EventState {
  addedToBasket?: AddedToBasketEvent[] | null;
  removedFromBasket?: RemovedFromBasketEvent[] | null;
  productClicked?: ProductClickedEvent | null;
  productImpressions?: ProductImpressionEvent[] | null;
  productViewed?: ProductViewedEvent | null;
  checkoutClicked?: CheckoutClickedEvent | null;
  checkout?: CheckoutConversionEvent | null;
  orderCancelled?: OrderCancelledEvent | null;
  /** The list in which the product being opened was shown. */
  context?: string | null;
  pageViewed?: PageViewedEvent | null;
  accountCreated?: AccountCreatedEvent | null;
  accountLogin?: AccountLoginEvent | null;
  accountUpdated?: AccountUpdatedEvent | null;
  locationSearched?: LocationSearchedEvent | null;
  storeViewed?: StoreViewedEvent | null;
  confirmationPageViewed?: unknown;
  genericTrackingEvent?: GenericTrackingEvent | null;
  cartViewed?: CartViewedEvent | null;
  menuViewed?: MenuViewedEvent | null;
  discountAdded?: DiscountAddedEvent | null;
  startOrder?: StartOrderEvent | null;
  /** Reserve with Google. */
  rwgToken?: string | null;
}
