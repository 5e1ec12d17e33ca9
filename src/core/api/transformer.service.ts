import { HttpResponse } from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { BasketProduct } from '../models/basket-product.model';
import { Basket, BasketExtension } from '../models/basket.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { findProductByProperty, menuProductOf } from '../models/menu-lookups';
import { Menu } from '../models/menu.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { GorvelLocationService } from './gorvel-location.service';
import { OloOrderingService } from './olo-ordering.service';
import type { ModelBuilder } from './platform-client.service';

type Builder = (body: never) => unknown;

// The platform's records, with only the fields that the builders use.
type AtRestaurant = { vendorid: number };
type BasketRecord = AtRestaurant & { products?: BasketProduct[]; gorvel?: BasketExtension };
type OrderRecord = AtRestaurant & { id: string; status: string | null; deliveryaddress?: object | null };
type StoreRecord = { id: number; extref?: string; hideFromSearch?: boolean };
type StoreList = { restaurants?: StoreRecord[]; favelocations?: StoreRecord[] };

/** How long a loaded restaurant can be reused, like a cached response. */
const RESTAURANT_LIFETIME_MS = 300_000;

const incomplete = new WeakSet<object>();

/** Whether the model lacks data that couldn't be loaded, so that the next read must reach the platform. */
export function isIncomplete(model: unknown): boolean {
  return typeof model === 'object' && !!model && incomplete.has(model);
}

/**
 * Converts the platform's responses to models. Some builders load related records. They get the API clients from the
 * injector when they run, because the clients themselves depend on this class.
 */
@Injectable({ providedIn: 'root' })
export class Transformer {
  protected readonly injector = inject(Injector);
  protected readonly robotsInDisguise: Partial<Record<ModelBuilder, Builder>> = {
    menu: (body: object) => new Menu(body),
    restaurantByRef: (body: StoreList & StoreRecord) => this.restaurantByRef(body),
    restaurants: (body: StoreList) => this.restaurants(body),
    restaurant: (body: StoreRecord) => this.restaurant(body),
    locationExtra: (body: { data?: StoreList[] }) => this.locationExtra(body),
    basket: (body: BasketRecord) => this.basket(body),
    recent: (body: { orders: OrderRecord[] | null }) => this.recent(body),
    order: (body: OrderRecord) => this.order(body),
    favorite: (body: { faves: AtRestaurant[] | null }) => this.favorite(body),
  };
  /** Restaurants of the latest list, and those loaded since. */
  private readonly known = new Map<number, { record: StoreRecord; until: number }>();
  private readonly unknownIds = new Set<number>();

  async transform({ headers, body }: HttpResponse<unknown>): Promise<unknown> {
    const build = this.robotsInDisguise[headers.get('ui-transformer') as ModelBuilder];
    return build ? build(body as never) : body;
  }

  protected location(id: number, options?: { force?: boolean; withMenu?: boolean }): Promise<Restaurant | undefined> {
    return this.injector.get(GorvelLocationService).location(id, options);
  }

  /** Returns the restaurant of a basket, or `undefined`. Never rejects, otherwise the basket would be lost, too. */
  protected async basketRestaurant(id: number): Promise<Restaurant | undefined> {
    return (await this.tryLocation(id)) ?? (await this.tryLocation(id, true));
  }

  protected async tryLocation(id: number, force = false): Promise<Restaurant | undefined> {
    try {
      return await this.restaurantWithMenu(id, force);
    } catch {
      return undefined;
    }
  }

  /** If the restaurant was loaded recently, loads only its menu. */
  private restaurantWithMenu(id: number, force = false): Promise<Restaurant | undefined> {
    const { record, until = 0 } = this.known.get(id) ?? {};
    return record && !force && until > Date.now() ? this.withMenu(record) : this.location(id, { force });
  }

  private restaurantByRef(body: (StoreList & StoreRecord) | null): Restaurant | undefined {
    if (isEmpty(body)) return undefined;
    const record = body.restaurants ? body.restaurants[0] : body;
    if (!record) return undefined;
    this.keep(record);
    return new Restaurant(record);
  }

  private restaurants(body: StoreList | null): Restaurant[] | undefined {
    if (isEmpty(body)) return undefined;
    const hidden = CoreEnvironment.hiddenLocationExtRefs ?? [];
    if (body.restaurants) {
      this.known.clear();
      body.restaurants.forEach((record) => this.keep(record));
    }
    return (body.restaurants ?? body.favelocations ?? [])
      .filter(({ hideFromSearch, extref }) => !hideFromSearch && !hidden.includes(extref ?? ''))
      .map((record) => new Restaurant(record));
  }

  private async restaurant(body: StoreRecord | null): Promise<Restaurant | undefined> {
    if (!body || Array.isArray(body)) return undefined;
    this.keep(body);
    return this.withMenu(body);
  }

  private async withMenu(record: StoreRecord): Promise<Restaurant> {
    const menu = await this.injector.get(OloOrderingService).menu(record.id);
    return new Restaurant({ ...record, menu });
  }

  private keep(record: StoreRecord): void {
    this.known.set(record.id, { record, until: Date.now() + RESTAURANT_LIFETIME_MS });
  }

  private async locationExtra({ data }: { data?: StoreList[] }) {
    const first = data?.[0];
    if (!first?.restaurants?.length) return undefined;
    const restaurants = await Promise.all(first.restaurants.map(({ id }) => this.location(id, { withMenu: false })));
    return { ...first, restaurants: restaurants.filter((restaurant) => !!restaurant) };
  }

  private async basket(body: BasketRecord): Promise<Basket> {
    const restaurant = await this.basketRestaurant(body.vendorid);
    const menu = restaurant?.menu;
    const record: BasketRecord = { ...body };
    if (Array.isArray(body.gorvel?.cross_sell)) {
      const suggested = body.gorvel.cross_sell
        .map(({ chainproductid }) => findProductByProperty('chainproductid', chainproductid, menu))
        .filter((product) => !!product?.category);
      record.gorvel = { ...body.gorvel, cross_sell: suggested as BasketExtension['cross_sell'] };
    }
    record.products = (body.products ?? []).map((line) => {
      const categoryProduct = menuProductOf(line, menu);
      return categoryProduct ? ({ ...line, categoryProduct } as BasketProduct) : line;
    });
    const basket = new Basket({ ...record, restaurant });
    if (!restaurant) incomplete.add(basket);
    return basket;
  }

  private recent({ orders }: { orders: OrderRecord[] | null }): Promise<Order[]> {
    return this.buildAll(orders ?? [], async (record) => this.placedOrder(record, await this.restaurantOf(record)));
  }

  /**
   * Returns the restaurant of a recent or favourite order. Requests a deleted restaurant only once, because the list
   * waits for the response.
   */
  private async restaurantOf({ vendorid }: AtRestaurant): Promise<Restaurant | undefined> {
    if (this.unknownIds.has(vendorid)) return undefined;
    const restaurant = await this.location(vendorid, { withMenu: false });
    if (!restaurant) this.unknownIds.add(vendorid);
    return restaurant;
  }

  private async order(record: OrderRecord): Promise<Order> {
    try {
      return (await this.placedOrder(record, await this.restaurantWithMenu(record.vendorid))) ?? new Order(record);
    } catch {
      const order = new Order(record);
      incomplete.add(order);
      return order;
    }
  }

  /**
   * Returns the order with its restaurant and, until it is complete, its delivery, if that can be loaded; `undefined`
   * for an unknown restaurant.
   */
  private async placedOrder(record: OrderRecord, restaurant?: Restaurant): Promise<Order | undefined> {
    if (!restaurant || Array.isArray(restaurant)) return undefined;
    if (!record.deliveryaddress || record.status?.toLowerCase().includes('complete')) {
      return new Order({ ...record, restaurant });
    }
    try {
      const deliveries = await this.injector.get(OloOrderingService).deliveryStatus(record.id);
      return new Order({ ...record, restaurant, deliveries });
    } catch {
      return new Order({ ...record, restaurant });
    }
  }

  private favorite({ faves }: { faves: AtRestaurant[] | null }): Promise<FavoriteOrder[]> {
    return this.buildAll(faves ?? [], async (fave) => {
      const restaurant = await this.restaurantOf(fave);
      return restaurant && new FavoriteOrder({ ...fave, restaurant });
    });
  }

  /**
   * Builds all models in parallel. Leaves out those of deleted restaurants and those that can't be loaded. In the
   * second case the list is incomplete, so that the next read loads it again.
   */
  private async buildAll<Row, Model extends object>(
    records: Row[],
    build: (record: Row) => Promise<Model | undefined>,
  ): Promise<Model[]> {
    const built = await Promise.allSettled(records.map(build));
    const models = built.flatMap((one) => (one.status === 'fulfilled' && one.value ? [one.value] : []));
    if (built.some(({ status }) => status === 'rejected')) incomplete.add(models);
    return models;
  }
}

function isEmpty<T>(body: T | null): body is null {
  return !body || (Array.isArray(body) && !body.length);
}
