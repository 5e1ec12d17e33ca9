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

/** A product as a page reports it: of the menu, as a line, or both. */
export interface ReportedItem {
  categoryProduct?: Product | null;
  basketProduct?: BasketProduct | null;
  list?: string | null;
  item_list_name?: string | null;
  /** From 0. */
  position?: number;
}

/** The lines of a basket, each with what the menu says of it. */
export function itemsOf(basket?: Basket | null): ReportedItem[] {
  return (basket?.products ?? []).map((line) => ({
    basketProduct: line,
    categoryProduct: line.categoryProduct ?? menuProductOf(line, basket?.restaurant?.menu),
  }));
}

/** What these lines cost. */
export function sumOfLines(lines: readonly BasketProduct[] | null = []): number {
  return toUSD((lines ?? []).reduce((sum, { costperproduct, quantity }) => sum + (costperproduct * quantity || 0), 0));
}

export function sumOfItems(items: readonly ReportedItem[]): number {
  return sumOfLines(items.flatMap(({ basketProduct }) => basketProduct ?? []));
}

/** Which order a shop event is about. A placed order stands in for its basket. */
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

/** What the menu says of a product. */
export function productFields(product?: Product | null) {
  return {
    item_brand: CoreEnvironment.vendorName,
    item_category: product?.category?.name,
    item_id: product?.chainproductid,
    item_name: product?.name,
  };
}

/** One product of a shop event. What is empty or zero is left out: a free item has no price. */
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
    index: Number.isInteger(position) && position! + 1,
  };
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value));
}

/** What lowers the price of a basket: a coupon, else the first reward. */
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

/** What was tried in vain has not happened. */
export function accountEvent(name: string, { success, type }: AccountLoginEvent): NamedEvent | undefined {
  return success ? { name, params: { method: type } } : undefined;
}

/** An event of a page's own making. The older form has no parameters, but three texts. */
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
