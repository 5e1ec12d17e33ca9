import { BaseModel } from '../models/base.model';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { GorvelProfile } from '../models/gorvel-profile.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { OrderOrigin } from '../models/order-origin';
import { Order } from '../models/order.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { AddMethod } from './add-method';

const MODELS: Record<string, new (data: never) => BaseModel> = {
  categoryProduct: Product,
  basketProduct: BasketProduct,
  location: Restaurant,
  lastSessionOrder: LastSessionOrder,
  order: Basket,
  orderResponse: Order,
};

/** A reported event. Converts the records that are listed in `MODELS`, except missing ones. */
abstract class TrackedEvent extends BaseModel {
  constructor(data: object) {
    super();
    const record: Record<string, unknown> = { ...data };
    for (const [key, Model] of Object.entries(MODELS)) {
      if (record[key] && !(record[key] instanceof Model)) record[key] = new Model(record[key] as never);
    }
    if (Array.isArray(record['products']))
      record['products'] = record['products'].map((pair) => new TrackedProduct(pair));
    this.initialize(record);
  }
}

/** A menu product and its line in the basket. */
export class TrackedProduct extends TrackedEvent {
  categoryProduct?: Product;
  basketProduct!: BasketProduct;
}

export class AddedToBasketEvent extends TrackedEvent {
  categoryProduct?: Product;
  /** After an increase, a copy of the line with only the added quantity. */
  basketProduct!: BasketProduct;
  addMethod?: AddMethod | OrderOrigin;
}

export class RemovedFromBasketEvent extends TrackedEvent {
  categoryProduct?: Product;
  /** After a decrease, a copy of the line with only the removed quantity. */
  basketProduct!: BasketProduct;
}

export class ProductImpressionEvent extends TrackedEvent {
  static readonly CAROUSEL = 'Homepage Featured Carousel';
  static readonly MENU = 'Menu Category Page';
  static readonly RECOMMENDED = 'Cart Recommended Additions';

  categoryProduct!: Product;
  list?: string;
  item_list_name?: string;
  /** Starts at 0. */
  position?: number;
}

export class ProductClickedEvent extends TrackedEvent {
  static readonly CAROUSEL = 'Homepage Featured Carousel';
  static readonly MENU = 'Menu Category Page';
  static readonly RECOMMENDED = 'Cart Recommended Additions';
  static readonly FEATURED = 'Featured Item Menu Carousel';

  categoryProduct!: Product;
  list?: string;
  position?: number;
}

export class ProductViewedEvent extends TrackedEvent {
  categoryProduct!: Product;
  list?: string | null;
}

export class CheckoutClickedEvent extends TrackedEvent {
  products!: TrackedProduct[];
}

export class CheckoutConversionEvent extends TrackedEvent {
  location?: Restaurant;
  lastSessionOrder!: LastSessionOrder;
  products!: TrackedProduct[];
  paymentType?: string;
}

export class OrderCancelledEvent extends TrackedEvent {
  orderResponse!: Order;
}

export class PageViewedEvent extends TrackedEvent {
  url!: string;
  title!: string;
}

export class AccountCreatedEvent extends TrackedEvent {
  /** "email" or "from_order" */
  type!: string;
  success!: boolean;
  profile?: Partial<GorvelProfile> | null;
  /** Where the member opted in. */
  origin?: string;
}

export class AccountLoginEvent extends TrackedEvent {
  type!: string;
  success!: boolean;
}

export class AccountUpdatedEvent extends TrackedEvent {
  type!: string;
  success!: boolean;
  /** The changed fields. */
  profile?: Partial<GorvelProfile> | null;
  origin?: string;
}

export class LocationSearchedEvent extends TrackedEvent {
  term!: string;
  /** "delivery" or "pickup" */
  orderType!: string;
}

export class StoreViewedEvent extends TrackedEvent {
  location!: Restaurant;
}

/**
 * An event without a class of its own, in the newer format (name and parameters) or the older one (category, action,
 * label).
 */
export class GenericTrackingEvent extends TrackedEvent {
  event_name?: string;
  event?: string;
  params?: Record<string, unknown>;
  category?: string;
  action?: string;
  label?: string;
}

export class CartViewedEvent extends TrackedEvent {
  products!: TrackedProduct[];
}

export class MenuViewedEvent extends TrackedEvent {
  handoffMode?: string;
  locationName?: string;
}

export class DiscountAddedEvent extends TrackedEvent {
  discount_event!: string;
  discount_name?: string;
  discount_amount?: number;
  /** The loyalty program's data about the reward. */
  loyalty_value?: unknown;
}

export class StartOrderEvent extends TrackedEvent {
  order!: Basket;
  origin!: OrderOrigin;
}
