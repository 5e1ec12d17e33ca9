/*
 * Builds events in the current GA4 format for either target. Shop events go through `shopEvent`,
 * which converts the items, adds the fields of the order and puts the money into an `ecommerce`
 * block; `format` then keeps that block for the tag manager or merges it into the parameters for
 * Firebase. Other events go to `format` directly. The basket is read from the store at the time of
 * the call, unless a method passes the order that the event is about. Methods return undefined
 * when nothing should be sent.
 */
import { inject } from '@angular/core';
import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { OrderOrigin } from '../models/order-origin';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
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
  OrderCancelledEvent,
  PageViewedEvent,
  ProductClickedEvent,
  ProductImpressionEvent,
  ProductViewedEvent,
  RemovedFromBasketEvent,
  StartOrderEvent,
  StoreViewedEvent,
} from '../state/event.models';
import { toUSD } from '../util/number';
import { reportedAddress } from '../util/reported-address';
import type { AnalyticsEventBuilder, BuiltEvent, NamedEvent, Params } from './analytics-event-builder';
import {
  CURRENCY,
  ReportedItem,
  accountEvent,
  basketBlock,
  discountOf,
  genericEvent,
  itemRecord,
  itemsOf,
  sumOfItems,
  sumOfLines,
} from './ga4-blocks';

/** Where events are sent: to a page's tag manager, or to Firebase Analytics. */
export type EventTarget = 'gtm' | 'firebase';

/**
 * The content of the `ecommerce` block before conversion: `items` are still the app's objects, and
 * `shopEvent` replaces them with records.
 */
type Money = Params & { items: ReportedItem[] };

/** Builds events in the current format. For the tag manager, products and prices are in a separate block. */
export class GA4v2EventBuilder implements AnalyticsEventBuilder {
  /**
   * Holds the function, not its result, so each call sees the current basket. Because of `inject`,
   * the builder must be created in an injection context.
   */
  protected readonly state = inject(AppStateSelectors).now;

  constructor(private readonly target: EventTarget = 'gtm') {}

  /**
   * The app reports a screen by its title and ignores the URL. In a browser the URL may be
   * relative: it is completed with the document's base before `reportedAddress` gets it.
   */
  pageViewed({ title, url }: PageViewedEvent): BuiltEvent | undefined {
    if (CoreEnvironment.isMobileApp)
      return this.format({ name: 'screen_view', params: { screen_name: title || null } });
    // An empty title also gets the fallback, because of `||`.
    const page_title = title || `Online Ordering | ${CoreEnvironment.vendorName}`;
    // Don't use the document's URL, because the guest may have opened another page meanwhile.
    const page_location = reportedAddress(new URL(url, document.baseURI).href);
    return this.format({ name: 'page_view', params: { page_title, page_location } });
  }

  addedToBasket(events: AddedToBasketEvent[]): BuiltEvent | undefined {
    // Hidden products count neither as items nor in the value. If only such products were added,
    // there is no event at all.
    const items = events.filter(isReported);
    if (!items.length) return undefined;
    // Gets the unfiltered events, so an override of `addMethodOf` sees the hidden products too and
    // has to exclude them itself.
    const add_method = this.addMethodOf(events);
    return this.shopEvent('add_to_cart', { add_method }, { value: sumOfItems(items), items });
  }

  /**
   * Follows the same rule as additions: a removal of hidden products alone is not reported.
   */
  removedFromBasket(events: RemovedFromBasketEvent[]): BuiltEvent | undefined {
    const items = events.filter(isReported);
    return items.length ? this.shopEvent('remove_from_cart', {}, { value: sumOfItems(items), items }) : undefined;
  }

  productClicked(event: ProductClickedEvent): BuiltEvent | undefined {
    const { list: item_list_name, categoryProduct } = event;
    // The event itself serves as the item, so its list and position reach the record. With no
    // basket line, the price falls back to the menu's.
    return this.shopEvent('select_item', { item_list_name }, { value: categoryProduct.cost, items: [event] });
  }

  productImpressions(events: ProductImpressionEvent[]): BuiltEvent | undefined {
    // The first event names the list for all of them. `item_list_name` is used only if `list` is
    // undefined, and the empty object covers a call without events.
    const { item_list_name, list = item_list_name } = events[0] ?? {};
    const source = this.state().basket?.gorvel?.cross_sell_source_used;
    // The source is added only for the list of recommendations, and only if the basket has one.
    // Otherwise the key is absent.
    const suggested = list === ProductImpressionEvent.RECOMMENDED && source ? { cross_sell_displayed: source } : {};
    return this.shopEvent('view_item_list', { item_list_name: list, ...suggested }, { items: events });
  }

  productViewed({ categoryProduct }: ProductViewedEvent): BuiltEvent | undefined {
    // Passes a new item with just the product, so the list and position of the event are not
    // reported.
    return this.shopEvent('view_item', {}, { value: categoryProduct.cost, items: [{ categoryProduct }] });
  }

  checkoutClicked({ products: items }: CheckoutClickedEvent): BuiltEvent | undefined {
    // `coupon` receives the id of whichever discount applies, so it can be a reward's id.
    // `discount_type` tells the two apart.
    const { id: coupon, amount: discount_amount, type: discount_type } = discountOf(this.state().basket);
    const discount = { discount_amount, discount_type };
    return this.shopEvent('begin_checkout', discount, { coupon, value: sumOfItems(items), items });
  }

  /** Uses the basket that was ordered, because the current one may be new, or from another tab. */
  checkoutConversion({ lastSessionOrder, paymentType }: CheckoutConversionEvent): BuiltEvent | undefined {
    // Both parts are required, as the cast doesn't check them at run time.
    const { basket, orderResponse: order } = lastSessionOrder as Required<LastSessionOrder>;
    const { id } = discountOf(basket);
    // These fields describe the order as a whole and stay outside the `ecommerce` block. The
    // discount's id is sent here and again as `coupon`.
    const params = {
      tip: basket.tip,
      tip_option: tipOption(basket),
      fees: basket.totalfees,
      donation: basket.donations?.[0]?.amount,
      ...this.discountFields(basket),
      discount_id: id,
    };
    // The value is the sum of the placed order's lines, but the items come from the basket, whose
    // lines can be matched with menu products. The id gets a "T" in front, so 9001 becomes T9001;
    // a refund must use the same form to match its purchase.
    const money = {
      payment_type: paymentType,
      coupon: id,
      value: sumOfLines(order.products),
      tax: order.salestax,
      shipping: order.customerhandoffcharge,
      transaction_id: `T${order.oloid}`,
      items: itemsOf(basket),
    };
    // Without the last argument, the order fields and the items' affiliation would come from the
    // store's current basket.
    return this.shopEvent('purchase', params, money, basket);
  }

  confirmation(): undefined {
    return undefined;
  }

  orderCancelled({ orderResponse: order }: OrderCancelledEvent): BuiltEvent | undefined {
    // These lines are passed without menu products, so the records take their id and name from the
    // lines themselves.
    const items = (order.products ?? []).map((basketProduct) => ({ basketProduct }));
    const money = { transaction_id: `T${order.oloid}`, value: sumOfItems(items), items };
    return this.shopEvent('refund', { refund_type: 'cancel' }, money, order);
  }

  accountCreated(event: AccountCreatedEvent): BuiltEvent | undefined {
    // A failed attempt gives undefined, which `format` passes on unchanged.
    return this.format(accountEvent('sign_up', event));
  }

  accountLogin(event: AccountLoginEvent): BuiltEvent | undefined {
    return this.format(accountEvent('login', event));
  }

  accountUpdated(event: AccountUpdatedEvent): BuiltEvent | undefined {
    return this.format(accountEvent('account_updated', event));
  }

  locationSearched({ orderType }: LocationSearchedEvent): BuiltEvent | undefined {
    // Sends the kind of order but not the search term.
    return this.format({ name: 'location_search', params: { order_mode: orderType } });
  }

  storeViewed({ location: { name, id } }: StoreViewedEvent): BuiltEvent | undefined {
    return this.format({ name: 'location_view', params: { store_name: name, store_id: id } });
  }

  genericTrackingEvent(event: GenericTrackingEvent): BuiltEvent | undefined {
    return this.format(genericEvent(event));
  }

  cartViewed({ products: items }: CartViewedEvent): BuiltEvent | undefined {
    const { basket } = this.state();
    // Only a real coupon code is sent here, whereas the checkout also accepts a reward's id.
    const money = { coupon: basket?.coupon?.couponcode, value: sumOfItems(items), items };
    return this.shopEvent('view_cart', this.discountFields(basket), money);
  }

  menuViewed(): BuiltEvent | undefined {
    // Without a basket the event is still sent, but its order fields are undefined.
    return this.format({ name: 'view_menu', params: this.buildBasicBasketEvent() });
  }

  discountAdded({ discount_event, discount_amount }: DiscountAddedEvent): BuiltEvent | undefined {
    const { appliedrewards, coupon } = this.state().basket ?? {};
    // The kind of discount is recognized by the text "reward" in the event's name, in lower case.
    // The id is then read from the current basket, so the discount must already be applied there.
    const discount = discount_event.includes('reward')
      ? { discount_type: 'rewards', discount_id: appliedrewards?.[0]?.getId() }
      : { discount_type: 'coupon', discount_id: coupon?.couponcode };
    return this.format({ name: 'discount_add', params: { ...discount, discount_amount } });
  }

  startOrder({ order, origin }: StartOrderEvent): BuiltEvent | undefined {
    const params = this.buildBasicBasketEvent(order);
    // A transferred order has its own event name, which already tells its origin. Other origins
    // are sent as `basket_origin`.
    if (origin === OrderOrigin.TRANSFER) return this.format({ name: 'order_transfer', params });
    return this.format({ name: 'order_start', params: { ...params, basket_origin: origin } });
  }

  /**
   * The store's basket is used only if the argument is undefined. An explicit null means that
   * there is no basket, and the fields stay undefined.
   */
  buildBasicBasketEvent(basket: Basket | Order | null = this.state().basket ?? null, restaurant?: Restaurant): Params {
    return basketBlock(basket, restaurant);
  }

  /**
   * The basket supplies only the affiliation of each record, with the same rule for undefined and
   * null.
   */
  buildItemsArray(items: ReportedItem[], basket: Basket | Order | null = this.state().basket ?? null): Params[] {
    return items.map((item) => itemRecord(item, basket));
  }

  /** Converts the event to the format of its target. */
  format(event?: NamedEvent): BuiltEvent | undefined {
    if (!event) return undefined;
    const { name, params } = event;
    // The `ecommerce` block stays nested. The name is set first, so a parameter called `event`
    // would replace it.
    if (this.target === 'gtm') return { event: name, ...params };
    // Firebase gets a single level: `{ tip: 2, ecommerce: { value: 16 } }` becomes `{ tip: 2,
    // value: 16 }`. If both levels have the same key, the one from `ecommerce` wins.
    const { ecommerce, ...others } = params;
    return { name, params: { ...others, ...ecommerce } };
  }

  /** Returns how the products were added to the bag. */
  protected addMethodOf(events: AddedToBasketEvent[]): string | undefined {
    // Takes the method of the first product that isn't hidden, even if later ones differ.
    return events.find(isReported)?.addMethod;
  }

  protected discountFields(basket?: Basket | null): Params {
    const { amount, type } = discountOf(basket);
    return { discount_amount: amount, discount_type: type };
  }

  /** Builds an event about the given order, or else the basket. */
  protected shopEvent(name: string, params: Params, { items, ...money }: Money, order?: Basket | Order) {
    // An undefined `order` selects the current basket through the defaults of both helpers. The
    // converted items are set last.
    const ecommerce = { currency: CURRENCY, ...money, items: this.buildItemsArray(items, order) };
    // The event's own parameters come after the basket's fields and can therefore replace them.
    return this.format({ name, params: { ...this.buildBasicBasketEvent(order), ...params, ecommerce } });
  }
}

/** Excludes cutlery and similar products. */
function isReported({ categoryProduct }: ReportedItem): boolean {
  // A product that is unknown or has no category counts as reported.
  return !categoryProduct?.category?.hiddenCategory();
}

/** Returns the suggested percentage that equals the tip, "Other" or "None". */
function tipOption({ tip, subtotal }: Basket): string {
  // Covers a tip of 0 as well as a missing one.
  if (!tip) return 'None';
  const percents = CoreEnvironment.tipAmountPercents ?? [];
  // Both amounts go through `toUSD` before they are compared. With a subtotal of 20 and a tip of
  // 3, 15 percent gives 3, so the result is "15%". The first match wins, and an empty list leads
  // to "Other".
  const chosen = percents.find((percent) => toUSD((subtotal * percent) / 100) === toUSD(tip));
  return chosen === undefined ? 'Other' : `${chosen}%`;
}
