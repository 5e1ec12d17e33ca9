/*
 * Converts the app's events into flat entries for a tag manager, in the older format where a
 * product action is a named block inside `ecommerce`. Most methods choose an event name and fields
 * and pass them through `shopEvent` or `accountEvent` to `event`, which adds the platform. The
 * functions at the end turn products, basket lines and orders into records. The builder keeps
 * nothing between calls, and it reads the brand and the kind of app from `CoreEnvironment` each
 * time.
 */
import { BasketProduct } from '../models/basket-product.model';
import { Order } from '../models/order.model';
import { Product } from '../models/product.model';
import { CoreEnvironment } from '../settings/core-environment';
import {
  AccountCreatedEvent,
  AccountLoginEvent,
  AccountUpdatedEvent,
  AddedToBasketEvent,
  CartViewedEvent,
  CheckoutClickedEvent,
  CheckoutConversionEvent,
  GenericTrackingEvent,
  LocationSearchedEvent,
  MenuViewedEvent,
  OrderCancelledEvent,
  PageViewedEvent,
  ProductClickedEvent,
  ProductImpressionEvent,
  ProductViewedEvent,
  RemovedFromBasketEvent,
  StoreViewedEvent,
} from '../state/event.models';
import type { AnalyticsEventBuilder, LayerEvent, Params } from './analytics-event-builder';
import { ReportedItem, fromOne } from './ga4-blocks';

/** Builds events in the older format. Those about products have different blocks in `ecommerce`. */
export class GA3EventBuilder implements AnalyticsEventBuilder {
  /**
   * The platform goes into the entries as it is. The two versions are used only by
   * `genericTrackingEvent`, and only in the mobile app.
   */
  constructor(
    private readonly platform: string,
    private readonly osVersion?: string,
    private readonly appVersion?: string,
  ) {}

  /**
   * Several additions become one entry with a product record for each. An empty list still gives
   * an entry, with no products in it.
   */
  addedToBasket(events: AddedToBasketEvent[]): LayerEvent {
    return this.shopEvent('addToCart', { add: { products: events.map(lineRecord) } });
  }

  removedFromBasket(events: RemovedFromBasketEvent[]): LayerEvent {
    return this.shopEvent('removeFromCart', { remove: { products: events.map(lineRecord) } });
  }

  /**
   * The list's name belongs to the action here, not to the product. Nothing is in the basket yet,
   * so the record has no price or quantity.
   */
  productClicked({ list, categoryProduct }: ProductClickedEvent): LayerEvent {
    const products = [productRecord(categoryProduct)];
    return this.shopEvent('productClick', { click: { actionField: { list }, products } });
  }

  productImpressions(events: ProductImpressionEvent[]): LayerEvent {
    // Unlike a click, an impression carries its own list, so one entry can cover several lists. A
    // missing position stays undefined.
    const impressions = events.map(({ categoryProduct, list, position }) => ({
      ...productRecord(categoryProduct),
      list,
      position: fromOne(position),
    }));
    return this.shopEvent('productImpression', { impressions });
  }

  productViewed({ list, categoryProduct }: ProductViewedEvent): LayerEvent {
    const products = [productRecord(categoryProduct)];
    return this.shopEvent('productView', { detail: { actionField: { list }, products } });
  }

  checkoutClicked({ products }: CheckoutClickedEvent): LayerEvent {
    return this.shopEvent('checkout', { checkout: { products: products.map(lineRecord) } });
  }

  /**
   * Needs a placed order. The tip is added here and not in `purchase`, because `confirmation`
   * shares that function and reports no tip. A missing tip becomes 0.
   */
  checkoutConversion(event: CheckoutConversionEvent): LayerEvent {
    const { deliverymode: handoffMode, tip } = placedOrder(event);
    const { actionField, products } = purchase(event);
    const ecommerce = { purchase: { actionField: { ...actionField, tip: tip ?? 0 }, products } };
    return { ...this.shopEvent('purchase', ecommerce), handoffMode };
  }

  /**
   * Repeats the purchase's id, amounts and products under another event name, without
   * `handoffMode`.
   */
  confirmation(event: CheckoutConversionEvent): LayerEvent {
    return this.shopEvent('confirmation', { purchase: purchase(event) });
  }

  /**
   * Names the order by its id alone and lists no products, which in this format refunds the whole
   * order.
   */
  orderCancelled({ orderResponse }: OrderCancelledEvent): LayerEvent {
    return this.shopEvent('refund', { refund: { actionField: { id: orderResponse.oloid } } });
  }

  pageViewed({ title, url }: PageViewedEvent): LayerEvent {
    return this.event('pageLoad', { title, url });
  }

  /**
   * Failed attempts are reported too, with the label "fail", whereas the GA4 builders return no
   * event for them.
   */
  accountCreated(event: AccountCreatedEvent): LayerEvent {
    return this.accountEvent('accountCreate', event);
  }

  accountLogin(event: AccountLoginEvent): LayerEvent {
    return this.accountEvent('accountLogin', event);
  }

  accountUpdated(event: AccountUpdatedEvent): LayerEvent {
    return this.accountEvent('accountUpdate', event);
  }

  /**
   * A search and a viewed store share the event name and category. Only `action` tells them apart,
   * so it must stay distinct.
   */
  locationSearched({ term }: LocationSearchedEvent): LayerEvent {
    return this.event('click', { category: 'storeSearch', action: 'search', label: term });
  }

  storeViewed({ location }: StoreViewedEvent): LayerEvent {
    return this.event('click', { category: 'storeSearch', action: 'viewStoreDetail', label: location.extref });
  }

  /**
   * Does not go through `event`, because `platform` is an object here and not a text.
   */
  genericTrackingEvent({ event, category, action, label }: GenericTrackingEvent): LayerEvent {
    const { platform: platform_name, osVersion, appVersion } = this;
    // In a browser the version keys are absent altogether, rather than present and undefined.
    const phone = CoreEnvironment.isMobileApp ? { os_version: osVersion, app_version: appVersion } : {};
    return { event, platform: { platform_name, ...phone }, category, action, label };
  }

  cartViewed({ products }: CartViewedEvent): LayerEvent {
    return this.shopEvent('cartView', { cart: { products: products.map(lineRecord) } });
  }

  /**
   * This entry is also built without `event`, so it has neither an event name nor a platform.
   */
  menuViewed({ locationName }: MenuViewedEvent): LayerEvent {
    return { category: 'menu', value: locationName, action: 'view' };
  }

  /**
   * This format has no entry for a discount, nor for the start of an order.
   */
  discountAdded(): undefined {
    return undefined;
  }

  startOrder(): undefined {
    return undefined;
  }

  /**
   * The fields are spread last, so a field called `event` or `platform` would replace the standard
   * one.
   */
  private event(event: string, fields: Params): LayerEvent {
    return { event, platform: this.platform, ...fields };
  }

  private shopEvent(event: string, ecommerce: Params): LayerEvent {
    return this.event(event, { ecommerce });
  }

  /**
   * Accepts created and updated accounts as well, since it reads just the type and the success.
   */
  private accountEvent(event: string, { type, success }: AccountLoginEvent): LayerEvent {
    return this.event(event, { category: 'account', action: type, label: success ? 'success' : 'fail' });
  }
}

/**
 * Tolerates a missing product: the brand is still filled in, and the other fields are undefined.
 */
function productRecord(product?: Product | null): Params {
  const { name, chainproductid: id, category } = product ?? ({} as Partial<Product>);
  return { name, id, brand: CoreEnvironment.vendorName, category: category?.name, categoryid: category?.id };
}

/**
 * The price is that of one piece, taken from the basket line and not from the menu. Two burgers at
 * 8 give price 8 and quantity 2, not 16.
 */
function lineRecord({ categoryProduct, basketProduct }: ReportedItem): Params {
  const { costperproduct: price, quantity } = basketProduct ?? ({} as Partial<BasketProduct>);
  return { ...productRecord(categoryProduct), price, quantity };
}

/**
 * The assertion only satisfies the type checker. Without an order, the callers fail when they read
 * its fields.
 */
function placedOrder({ lastSessionOrder }: CheckoutConversionEvent): Order {
  return lastSessionOrder.orderResponse!;
}

/**
 * Amounts come from the order, the coupon label from the basket, and products from the event. The
 * tax is that of the first entry in `taxes`, or 0 if there is none.
 */
function purchase(event: CheckoutConversionEvent) {
  const order = placedOrder(event);
  const actionField = {
    id: order.oloid,
    affiliation: event.location?.extref,
    revenue: order.total,
    tax: order.taxes?.[0]?.tax ?? 0,
    shipping: order.customerhandoffcharge,
    coupon: event.lastSessionOrder.basket?.discountlabel,
  };
  return { actionField, products: event.products.map(lineRecord) };
}
