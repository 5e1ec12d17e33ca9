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

/** The last event of each kind. Not stored for the next start. */
export interface EventState {
  addedToBasket?: AddedToBasketEvent[] | null;
  removedFromBasket?: RemovedFromBasketEvent[] | null;
  productClicked?: ProductClickedEvent | null;
  productImpressions?: ProductImpressionEvent[] | null;
  productViewed?: ProductViewedEvent | null;
  checkoutClicked?: CheckoutClickedEvent | null;
  checkout?: CheckoutConversionEvent | null;
  orderCancelled?: OrderCancelledEvent | null;
  /** The list from which the product was opened. */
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
  /** The token of the service Reserve with Google, if it has sent the guest. */
  rwgToken?: string | null;
}

/** The fields whose events are reported to analytics. */
export type ReportName = Exclude<keyof EventState, 'context' | 'confirmationPageViewed' | 'rwgToken'>;

/** Types of the actions on the event slice, which `EventStateActions` inherits as its own constants. */
export abstract class EventStateActionType {
  static readonly ADD_TO_BASKET = 'ADD_TO_BASKET';
  static readonly REMOVE_FROM_BASKET = 'REMOVE_FROM_BASKET';
  static readonly PRODUCT_CLICKED = 'PRODUCT_CLICKED';
  static readonly PRODUCT_IMPRESSION = 'PRODUCT_IMPRESSION';
  static readonly PRODUCT_VIEWED = 'PRODUCT_VIEWED';
  static readonly CHECKOUT_CLICKED = 'CHECKOUT_CLICKED';
  static readonly CHECKOUT = 'CHECKOUT';
  static readonly CANCEL = 'CANCEL';
  static readonly CONTEXT = 'CONTEXT';
  static readonly PAGE_VIEWED = 'PAGE_VIEWED';
  static readonly ACCOUNT_CREATED = 'ACCOUNT_CREATED';
  static readonly ACCOUNT_LOGIN = 'ACCOUNT_LOGIN';
  static readonly ACCOUNT_UPDATED = 'ACCOUNT_UPDATED';
  static readonly LOCATION_SEARCHED = 'LOCATION_SEARCHED';
  static readonly STORE_VIEWED = 'STORE_VIEWED';
  static readonly CONFIRMATION = 'CONFIRMATION';
  static readonly GENERIC_TRACKING_EVENT = 'GENERIC_TRACKING_EVENT';
  static readonly CART_VIEWED = 'CART_VIEWED';
  static readonly MENU_VIEWED = 'MENU_VIEWED';
  static readonly DISCOUNT_ADDED = 'DISCOUNT_ADDED';
  static readonly START_ORDER = 'START_ORDER';
  static readonly RWG_TOKEN = 'RWG_TOKEN';
}
