import { HttpHeaders } from '@angular/common/http';
import { inject } from '@angular/core';
import { modelsOf } from '../models/base.model';
import { HandoffMode } from '../models/basket-mode';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Calendar } from '../models/calendar.model';
import { OrderCustomField } from '../models/custom-field.model';
import { DeliveryAddress } from '../models/delivery.model';
import { Disclaimers } from '../models/disclaimers.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { LoyaltyScheme } from '../models/loyalty-scheme.model';
import { Menu } from '../models/menu.model';
import { OloReward } from '../models/olo-reward.model';
import { OptionGroup } from '../models/option-group.model';
import { Order } from '../models/order.model';
import { LoyaltyReward } from '../models/reward';
import { TimeWanted } from '../models/time-wanted.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { refuse } from '../util/app-refusal';
import { Clock } from '../util/clock.service';
import { ApiHelper } from './api-helper.service';
import { CacheOptions, optionalPair, Pairs, path, PlatformClient } from './platform-client.service';

export type Id = number | string;
/** A record, or only its id. */
export type RefTo<T> = T | Id;
export type RestaurantRef = RefTo<{ id?: Id | null }>;

/** `errors` says which lines the platform refused, although the request succeeded. */
export type ChangedBasket = Basket & { errors?: { message?: string }[] };

export interface RewardUse {
  reward: LoyaltyReward;
  quantity: number;
}

const READ: CacheOptions = { seconds: 600, builder: 'basket', key: 'basket' };
const CHANGE: CacheOptions = { ...READ, refresh: true };
const CHANGE_LINES: CacheOptions = { ...CHANGE, reshaper: 'addToBasket' };
const TRANSFER: CacheOptions = { ...CHANGE, reshaper: 'transferBasket' };
const KEEP: CacheOptions = { seconds: 600 };

export function idOf(ref: RefTo<{ id?: Id | null }> | null | undefined): Id | null | undefined {
  return typeof ref === 'object' ? ref?.id : ref;
}

/** The ordering client's base with menus and baskets. `OloOrderingService` adds payments, orders and lists. */
export abstract class OloBasketClientBase {
  protected readonly platform = inject(PlatformClient);
  private readonly api = inject(ApiHelper);
  private readonly clock = inject(Clock);

  get baseUrl(): string {
    return `${CoreEnvironment.apiBaseUrl}${CoreEnvironment.supportsAPIv5 ? '/olo' : ''}`;
  }

  createHeaders(pairs: Pairs): HttpHeaders {
    return this.api.createHeaders(pairs);
  }

  menu(restaurant: RestaurantRef, includeDisabled?: boolean): Promise<Menu> {
    return this.requestMenu(restaurant, { includeDisabled });
  }

  protected requestMenu(
    restaurant: RestaurantRef,
    { includeDisabled, headers }: { includeDisabled?: boolean; headers?: Pairs },
  ): Promise<Menu> {
    const id = idOf(restaurant);
    const extras = CoreEnvironment.requestSubcategorizedMenu ? ',nested-menu' : '';
    return this.platform.send('get', this.baseUrl + path`/restaurants/${id}/menu`, {
      cache: { seconds: 300, builder: 'menu', key: `${id}_menu` },
      headers,
      query: [
        ['gorvel', `add-restaurant-to-menu${extras}`],
        ...withDisabled(includeDisabled || CoreEnvironment.include86ItemsInMenuRequestOlo),
      ],
    });
  }

  /** Ignores the restaurant, because a product's id is unique to one restaurant. */
  async modifier(_restaurant: unknown, product: { id?: Id | null }, includeDisabled?: boolean): Promise<OptionGroup[]> {
    const url = this.baseUrl + path`/products/${product.id}/modifiers`;
    const answer = await this.platform.send<{ optiongroups: object[] | null }>('get', url, {
      cache: { seconds: 300 },
      query: withDisabled(includeDisabled || CoreEnvironment.include86ModifiersInModifiersRequestOlo),
    });
    return modelsOf(OptionGroup, answer.optiongroups);
  }

  async disclaimers(restaurant: RestaurantRef): Promise<Disclaimers> {
    const url = this.baseUrl + path`/restaurants/${idOf(restaurant)}/disclaimers`;
    return new Disclaimers(await this.platform.send<object>('get', url, { cache: KEEP }));
  }

  createBasket(restaurant: RestaurantRef, user?: User | null): Promise<Basket> {
    return this.platform.send('post', `${this.baseUrl}/baskets/create`, {
      cache: CHANGE,
      body: { vendorid: idOf(restaurant), authtoken: user?.authtoken ?? null },
    });
  }

  /** `noCacheHeaders` keeps the current basket in the cache, and returns the platform's record instead of a model. */
  createBasketFromOrder(
    source: Order | FavoriteOrder,
    user?: User | null,
    { ignoreUnavailable, noCacheHeaders }: { ignoreUnavailable?: boolean; noCacheHeaders?: boolean } = {},
  ): Promise<Basket> {
    const favorite = source instanceof FavoriteOrder;
    if (favorite && !user) return refuse('Authentication is required to recreate from instanceof FavoriteOrder');
    return this.platform.send('post', `${this.baseUrl}/baskets/createfrom${favorite ? 'fave' : 'order'}`, {
      cache: noCacheHeaders ? {} : CHANGE,
      query: legacyToken('authtoken', user?.authtoken),
      body: { [favorite ? 'faveid' : 'id']: source.id, ignoreunavailableproducts: ignoreUnavailable },
    });
  }

  getBasket(basket: Basket, force = false): Promise<Basket> {
    return this.platform.send('get', this.basketUrl(basket), { cache: force ? CHANGE : READ });
  }

  addToBasket(basket: Basket, lines: BasketProduct[]): Promise<ChangedBasket> {
    const request = { cache: CHANGE_LINES, body: { products: lines } };
    return this.platform.send('post', this.basketUrl(basket, '/products/batch'), request);
  }

  updateInBasket(basket: Basket, lines: BasketProduct[]): Promise<ChangedBasket> {
    const request = { cache: CHANGE_LINES, body: { products: lines } };
    return this.platform.send('put', this.basketUrl(basket, '/products/batch'), request);
  }

  deleteFromBasket(basket: Basket, line: BasketProduct): Promise<ChangedBasket> {
    return this.platform.send('delete', this.basketUrl(basket, path`/products/${line.id}`), { cache: CHANGE });
  }

  /** For manual fire, sends no time, because the guest starts the order. */
  timeWanted(basket: Basket, timeWanted: TimeWanted): Promise<Basket> {
    const body = timeWanted.ismanualfire ? { ismanualfire: true } : timeWanted;
    return this.platform.send('put', this.basketUrl(basket, '/timewanted'), { cache: CHANGE, body });
  }

  /** Changes the wanted time to as soon as possible. */
  asap(basket: Basket): Promise<Basket> {
    return this.platform.send('delete', this.basketUrl(basket, '/timewanted'), { cache: CHANGE });
  }

  deliveryMode(basket: Basket, mode: HandoffMode): Promise<Basket> {
    const request = { cache: CHANGE, body: { deliverymode: mode } };
    return this.platform.send('put', this.basketUrl(basket, '/deliverymode'), request);
  }

  deliveryAddress(basket: Basket, address: DeliveryAddress): Promise<Basket> {
    return this.platform.send('put', this.basketUrl(basket, '/deliveryaddress'), { cache: CHANGE, body: address });
  }

  dispatchAddress(basket: Basket, address: DeliveryAddress): Promise<Basket> {
    return this.platform.send('put', this.basketUrl(basket, '/dispatchaddress'), { cache: CHANGE, body: address });
  }

  validate(basket: Basket): Promise<Basket> {
    const query: Pairs = [
      ['gorvel', 'timemode-support'],
      ['gorvel_timemode', basket.timemode],
      ['gorvel_deliverymode', basket.deliverymode],
    ];
    return this.platform.send('post', this.basketUrl(basket, '/validate'), {
      cache: CHANGE,
      query: CoreEnvironment.precheckValidateBasketValidity ? query : [],
      body: {},
    });
  }

  updateCustomField(field: OrderCustomField, basketId: Id): Promise<Basket> {
    return this.platform.send('put', this.basketUrl(basketId, '/customfields'), { cache: CHANGE, body: field });
  }

  deleteCustomField(field: OrderCustomField, basketId: Id): Promise<Basket> {
    return this.platform.send('delete', this.basketUrl(basketId, path`/customfields/${field.id}`), {
      cache: CHANGE,
    });
  }

  applyTip(basket: Basket, amount: number): Promise<Basket> {
    return this.platform.send('put', this.basketUrl(basket, '/tip'), { cache: CHANGE, body: { amount } });
  }

  applyCoupon(basket: Basket, code: string): Promise<Basket> {
    const request = { cache: CHANGE, body: { couponcode: code } };
    return this.platform.send('put', this.basketUrl(basket, '/coupon'), request);
  }

  removeCoupon(basket: Basket, couponId?: Id): Promise<Basket> {
    const request = { cache: CHANGE, body: { id: couponId } };
    return this.platform.send('delete', this.basketUrl(basket, '/coupon'), request);
  }

  /**
   * Needs at least one entry, because the first one has the membership id. Sends each reward as often as its quantity.
   */
  async applyRewards(basket: Basket, entries: RewardUse[]): Promise<Basket> {
    return this.platform.send('put', this.basketUrl(basket, '/loyaltyrewards/byref'), {
      cache: CHANGE,
      body: {
        membershipid: entries[0].reward.getMemebershipId(),
        references: entries.flatMap(({ reward, quantity }) => Array(quantity).fill(reward.getReference())),
      },
    });
  }

  applyReward(basket: Basket, reward: LoyaltyReward): Promise<Basket> {
    return this.applyRewards(basket, [{ reward, quantity: 1 }]);
  }

  removeReward(basket: Basket, reward: RefTo<OloReward>): Promise<Basket> {
    const id = typeof reward === 'object' ? reward.rewardid : reward;
    return this.platform.send('delete', this.basketUrl(basket, path`/loyaltyrewards/${id}`), { cache: CHANGE });
  }

  /** The returned basket also has the names of items that couldn't be transferred, under "0", "1" and so on. */
  async transfer(basket: Basket | null | undefined, restaurant: RestaurantRef | null | undefined): Promise<Basket> {
    if (!basket || !restaurant)
      throw new Error("Warning: Attempted basket transfer but basket or new location isn't set");
    const request = { cache: TRANSFER, body: { vendorid: idOf(restaurant) } };
    return this.platform.send('post', this.basketUrl(basket, '/transfer'), request);
  }

  /** Credits the order to Reserve with Google, from where the guest came. */
  submitBasketReferralCode(basket: Basket, token: string): Promise<unknown> {
    const request = { cache: KEEP, body: { referrals: [{ source: 'rwg_token', token }] } };
    return this.platform.send('put', this.basketUrl(basket, '/referrals'), request);
  }

  async loyaltySchemes(user: User | null | undefined, basket: Basket): Promise<LoyaltyScheme> {
    const url = this.basketUrl(basket, '/loyaltyschemes');
    const query = legacyToken('authtoken', user?.authtoken);
    const answer = await this.platform.send<{ schemes: object[] | null }>('get', url, { cache: KEEP, query });
    return new LoyaltyScheme(answer.schemes?.[0]);
  }

  protected basketUrl(basket: RefTo<Basket>, rest = ''): string {
    return this.baseUrl + path`/baskets/${idOf(basket)}` + rest;
  }

  // For other brands.
  async schedule(restaurant: RestaurantRef): Promise<Calendar[]> {
    const today = this.clock.getNow();
    const url = this.baseUrl + path`/restaurants/${idOf(restaurant)}/calendars`;
    const answer = await this.platform.send<{ calendar?: object[] } & object[]>('get', url, {
      cache: KEEP,
      query: [
        ['from', today.subtract(1, 'day').format('YYYYMMDD')],
        ['to', today.add(10, 'day').format('YYYYMMDD')],
      ],
    });
    return (answer.calendar ?? answer).map((calendar) => new Calendar(calendar));
  }

  async addUserMembershipToLoyaltyScheme(user: User, basket: Basket, scheme: LoyaltyScheme): Promise<LoyaltyScheme> {
    const url = this.basketUrl(basket, '/loyaltyschemes');
    const answer = await this.platform.send<{ schemes?: object[] }>('post', url, {
      body: {
        schemeid: scheme.id,
        membershipnumber: scheme.membership?.membershipnumber || memberNumber(user),
        checkbalance: true,
        checkrewards: true,
      },
    });
    return new LoyaltyScheme(answer.schemes ? answer.schemes[0] : answer);
  }

  async basketQualifyingRewards(user: User, basket: Basket, membershipId?: Id): Promise<OloReward[]> {
    const url = this.basketUrl(basket, '/loyaltyrewards/qualifying');
    const answer = await this.platform.send<{ rewards: object[] | null }>('get', url, {
      cache: KEEP,
      query: [
        ['membershipid', String(membershipId ?? memberNumber(user))],
        ...legacyToken('authtoken', user.authtoken),
      ],
    });
    return modelsOf(OloReward, answer.rewards);
  }
}

/**
 * The member's token as a parameter, for versions before 5 of the platform. Later versions use only the bearer token.
 */
export function legacyToken(name: 'authtoken' | 'authToken', token: string | null | undefined): Pairs {
  return optionalPair(name, !CoreEnvironment.supportsAPIv5 && token);
}

function withDisabled(flag: boolean | undefined): Pairs {
  return optionalPair('includedisabled', flag && 'true');
}

function memberNumber(user: User): unknown {
  return user.loyaltyId || user.userId;
}
