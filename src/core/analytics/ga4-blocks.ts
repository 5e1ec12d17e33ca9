import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { menuProductOf } from '../models/menu-lookups';
import { Order } from '../models/order.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AccountLoginEvent, GenericTrackingEvent } from '../state/event.models';
import { toUSD } from '../util/number';
import type { NamedEvent, Params } from './analytics-event-builder';

export const CURRENCY = 'USD';

/** A product in a report: from the menu, from a line of the basket, or from both. */
export interface ReportedItem {
  categoryProduct?: Product | null;
  basketProduct?: BasketProduct | null;
  list?: string | null;
  item_list_name?: string | null;
  /** The position in the list, counted from 0. */
  position?: number;
}

/** Returns the lines of a basket, with their menu products if known. */
export function itemsOf(basket?: Basket | null): ReportedItem[] {
  return (basket?.products ?? []).map((line) => ({
    basketProduct: line,
    categoryProduct: line.categoryProduct ?? menuProductOf(line, basket?.restaurant?.menu),
  }));
}

/** Returns the total price of the lines. */
export function sumOfLines(lines?: readonly BasketProduct[] | null): number {
  return toUSD((lines ?? []).reduce((sum, { costperproduct, quantity }) => sum + (costperproduct * quantity || 0), 0));
}

export function sumOfItems(items: readonly ReportedItem[]): number {
  return sumOfLines(items.flatMap(({ basketProduct }) => basketProduct ?? []));
}

/** Returns the fields that identify the order in an event. Accepts a basket or a placed order. */
export function basketBlock(basket?: Basket | Order | null, restaurant?: Restaurant | null): Params {
  const { id, name } = restaurant ?? { id: basket?.vendorid, name: basket?.restaurant?.name };
  return {
    order_mode: basket?.getDeliveryMode(),
    order_time: basket && timeMode(basket),
    store_name: name,
    store_id: textOf(id),
    basket_id: basket?.id,
  };
}

export function timeMode(basket: Basket | Order): string {
  return basket.inASAPMode() ? 'asap' : 'scheduled';
}

/** Returns the fields that identify a product. */
export function productFields(product?: Product | null) {
  return {
    item_brand: CoreEnvironment.vendorName,
    item_category: product?.category?.name,
    item_id: product?.chainproductid,
    item_name: product?.name,
  };
}

/** Returns a product for a shop event. Omits empty values and zeros, such as the price of a free item. */
export function itemRecord(item: ReportedItem, basket?: Basket | Order | null): Params {
  const { categoryProduct: product, position, list = item.item_list_name } = item;
  const line: Partial<BasketProduct> = item.basketProduct ?? {};
  const fields = productFields(product);
  const record = {
    ...fields,
    item_id: textOf(fields.item_id ?? line.productId),
    item_name: fields.item_name ?? line.name,
    price: line.costperproduct ?? product?.cost,
    quantity: line.quantity,
    affiliation: textOf(basket?.vendorid),
    item_variant: line.choices?.length ? 'Modified' : 'Base',
    item_list_name: list,
    index: fromOne(position),
  };
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value));
}

/** Returns the discount of a basket: its coupon, or else its first reward. */
export function discountOf(basket?: Basket | null) {
  const reward = basket?.appliedrewards?.[0];
  const coupon = basket?.coupon?.couponcode;
  return {
    type: coupon ? 'coupon' : reward && 'rewards',
    id: coupon ?? reward?.getId(),
    name: reward?.getName(),
    amount: basket?.discount || basket?.coupondiscount,
  };
}

/** Returns no event after a failed attempt. */
export function accountEvent(name: string, { success, type }: AccountLoginEvent): NamedEvent | undefined {
  return success ? { name, params: { method: type } } : undefined;
}

/** Returns an event whose name the caller has chosen. Older ones have three texts instead of `params`. */
export function genericEvent(event: GenericTrackingEvent): NamedEvent {
  const { event_name, event: name, category, action, label } = event;
  return { name: event_name ?? name, params: event.params ?? { category, action, label } };
}

/** A page counts positions from 0, a report from 1. */
export function fromOne(position?: number): number | undefined {
  return Number.isInteger(position) ? position! + 1 : position;
}

export function textOf(id: unknown): string | undefined {
  return id == null ? undefined : String(id);
}
