/*
 * Builds a name and a flat set of parameters for each event, in the first GA4 format. Shop events
 * with basket lines get their currency, items and value from `shopFields`, so that these three
 * always agree. Accounts and generic events are left to helpers shared with the current format.
 * The builder has no state and doesn't read the store: apart from the configured brand, what it
 * reports comes from the event passed in. A result of undefined means that there is no event to
 * send.
 */
import { LastSessionOrder } from '../models/last-session-order.model';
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
  ProductClickedEvent,
  ProductImpressionEvent,
  ProductViewedEvent,
  RemovedFromBasketEvent,
  StoreViewedEvent,
} from '../state/event.models';
import type { AnalyticsEventBuilder, NamedEvent } from './analytics-event-builder';
import {
  CURRENCY,
  ReportedItem,
  accountEvent,
  fromOne,
  genericEvent,
  productFields,
  sumOfItems,
  sumOfLines,
} from './ga4-blocks';

/** Builds events in the first GA4 format, for deployments that don't use the current one yet. */
export class GA4EventBuilder implements AnalyticsEventBuilder {
  /**
   * The additions are reported together, so the value is their sum: two pieces at 8 and one at 5
   * give 21.
   */
  addedToBasket(events: AddedToBasketEvent[]): NamedEvent {
    return { name: 'add_to_cart', params: shopFields(events) };
  }

  removedFromBasket(events: RemovedFromBasketEvent[]): NamedEvent {
    return { name: 'remove_from_cart', params: shopFields(events) };
  }

  /**
   * The list is named once beside the items, not in the item. The item has no price, because no
   * basket line exists yet.
   */
  productClicked({ list, categoryProduct }: ProductClickedEvent): NamedEvent {
    return { name: 'select_item', params: { item_list_name: list, items: [productFields(categoryProduct)] } };
  }

  /**
   * One name is sent for the whole list, taken from the last event, so the events should belong to
   * the same list. With no events, the name is undefined and the items are empty.
   */
  productImpressions(events: ProductImpressionEvent[]): NamedEvent {
    const items = events.map(({ categoryProduct, position }) => ({
      index: fromOne(position),
      ...productFields(categoryProduct),
    }));
    return { name: 'view_item_list', params: { item_list_name: events.at(-1)?.list, items } };
  }

  /**
   * The value is the menu's price without any choices. The product must exist here, although
   * `productFields` itself would accept a missing one.
   */
  productViewed({ categoryProduct }: ProductViewedEvent): NamedEvent {
    const items = [productFields(categoryProduct)];
    return { name: 'view_item', params: { currency: CURRENCY, items, value: categoryProduct.cost } };
  }

  checkoutClicked({ products }: CheckoutClickedEvent): NamedEvent {
    return { name: 'begin_checkout', params: shopFields(products) };
  }

  checkoutConversion(event: CheckoutConversionEvent): NamedEvent {
    // The cast checks nothing at run time: both the basket and the order must be present, or
    // reading their fields fails.
    const { basket, orderResponse: order } = event.lastSessionOrder as Required<LastSessionOrder>;
    // The value is the sum of the lines, before tax and charges, and not the order's total. Lines
    // worth 16 in an order of 20 give 16.
    const { currency, items, value } = shopFields(event.products);
    // The texts that stand for a missing discount are chosen with `||`, so an empty label and a
    // discount of 0 get them too. `coupon`, in contrast, keeps the label as it is.
    const params = {
      coupon: basket.discountlabel,
      currency,
      items,
      handoff_mode: order.deliverymode,
      shipping: order.customerhandoffcharge,
      tax: order.taxes?.[0]?.tax ?? 0,
      transaction_id: order.oloid,
      discount_name: basket.discountlabel || 'no discount',
      discount_amount: order.discount || 'no discount',
      location: event.location?.name,
      payment_type: event.paymentType || 'Unspecified',
      value,
    };
    return { name: 'purchase', params };
  }

  /**
   * The purchase already reports the order, so the confirmation page adds no second event.
   */
  confirmation(): undefined {
    return undefined;
  }

  /**
   * Takes the value from the order's own lines, as no basket is passed in. An order without lines
   * gives 0. No items are listed.
   */
  orderCancelled({ orderResponse: order }: OrderCancelledEvent): NamedEvent {
    const params = {
      coupon: order.discount,
      currency: CURRENCY,
      shipping: order.customerhandoffcharge,
      tax: order.taxes?.[0]?.tax ?? 0,
      transaction_id: order.oloid,
      value: sumOfLines(order.products),
    };
    return { name: 'refund', params };
  }

  pageViewed(): undefined {
    return undefined;
  }

  /**
   * Gives undefined if the attempt failed. The method is the event's type, such as "email". Logins
   * and updates work in the same way.
   */
  accountCreated(event: AccountCreatedEvent): NamedEvent | undefined {
    return accountEvent('sign_up', event);
  }

  accountLogin(event: AccountLoginEvent): NamedEvent | undefined {
    return accountEvent('login', event);
  }

  accountUpdated(event: AccountUpdatedEvent): NamedEvent | undefined {
    return accountEvent('account_updated', event);
  }

  locationSearched({ term, orderType }: LocationSearchedEvent): NamedEvent {
    return { name: 'search', params: { search_term: term, order_type: orderType } };
  }

  /**
   * Identifies the store by its `extref`, while the current format sends `id`.
   */
  storeViewed({ location }: StoreViewedEvent): NamedEvent {
    return { name: 'location_view', params: { location_id: location.extref } };
  }

  /**
   * `event_name` has priority over `event`, and `params` over the three separate texts.
   */
  genericTrackingEvent(event: GenericTrackingEvent): NamedEvent {
    return genericEvent(event);
  }

  cartViewed({ products }: CartViewedEvent): NamedEvent {
    return { name: 'view_cart', params: shopFields(products) };
  }

  menuViewed({ handoffMode, locationName }: MenuViewedEvent): NamedEvent {
    return { name: 'view_menu', params: { handoff_mode: handoffMode, location_name: locationName } };
  }

  /**
   * The event's name is supplied by the caller, so this one method can produce differently named
   * events.
   */
  discountAdded({ discount_event, discount_name, discount_amount, loyalty_value }: DiscountAddedEvent): NamedEvent {
    return { name: discount_event, params: { discount_name, discount_amount, loyalty_value } };
  }

  startOrder(): undefined {
    return undefined;
  }
}

/**
 * The price is for one piece, while the value multiplies it by the quantity. A product without a
 * basket line is still listed, with price and quantity undefined, but adds nothing to the value.
 */
function shopFields(lines: ReportedItem[]) {
  const items = lines.map(({ categoryProduct, basketProduct }) => ({
    ...productFields(categoryProduct),
    price: basketProduct?.costperproduct,
    quantity: basketProduct?.quantity,
  }));
  return { currency: CURRENCY, items, value: sumOfItems(lines) };
}
