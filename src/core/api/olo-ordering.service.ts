/*
 * Turns calls about baskets, payments, orders and a member's saved data into platform requests,
 * and the responses into models. A method builds a URL from a base URL and encoded ids, adds cache
 * options where needed and hands both to `platform.send`. If the options name a builder, the model
 * comes back ready; otherwise the method builds what it returns from the body. The methods share
 * the cache, addressed by key: a change has to name the keys of the reads that it outdates, or
 * clear everything, because later reads could otherwise return old data.
 */
import { Injectable } from '@angular/core';
import { modelsOf } from '../models/base.model';
import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { BillingScheme, GiftCardBalance, UserBillingAccount } from '../models/billing.model';
import { DeliveryStatus } from '../models/delivery.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { FavoriteRestaurantAnswer } from '../models/favorite-restaurant-answer.model';
import { OloReward } from '../models/olo-reward.model';
import { Order } from '../models/order.model';
import { OloCheckoutPaymentToken, TokenizedTransaction, TransactionIdAnswer } from '../models/payment-token.model';
import { Restaurant } from '../models/restaurant.model';
import { SavedProduct, SavedProductItem } from '../models/saved-product.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { isAlreadySent, isBlocked, isRefusal } from '../util/ordering-failure';
import { SECOND } from '../util/within';
import { calendarWindow } from './calendar-window';
import { Id, idOf, legacyToken, OloBasketClientBase, RefTo, RestaurantRef } from './olo-basket-client.base';
import { CacheOptions, optionalPair, Pairs, path, PlatformRequest } from './platform-client.service';

/** The body of a submit. Only this field is used here, to choose the URL. */
export interface Payment {
  billingmethod?: string | null;
}

interface SavedProductsAnswer {
  savedproducts: SavedProduct[];
}

// A member's lists. Reads and changes use the same key.
const FAVORITES: CacheOptions = { seconds: 600, key: 'favorite' };
const FAVORITE_PLACES: CacheOptions = { seconds: 600, key: 'fav-locs' };
const CARDS: CacheOptions = { seconds: 300, key: 'billing-accounts' };
const ADDRESSES: CacheOptions = { seconds: 300, key: 'saved-delivery-addresses' };

/**
 * Deletes all stored responses, but names no key, so `PlatformClient` notes no time of change for
 * it. A change whose list is read again at once also needs `refresh` with that list's key.
 */
const FORGET_ALL: CacheOptions = { clear: 'all' };

/** The typed client of the ordering platform. */
@Injectable({ providedIn: 'root' })
export class OloOrderingService extends OloBasketClientBase {
  /**
   * The key contains the basket's id, so the schemes of two baskets are stored separately. `force`
   * sends the request even if a stored response is still valid.
   */
  async getBillingSchemes(basket: Basket, force = false): Promise<BillingScheme[]> {
    const cache: CacheOptions = { seconds: 300, key: `billing-schemes-${basket.id}`, refresh: force };
    const url = this.basketUrl(basket, '/billingschemes');
    // Don't share an earlier response, because it lists saved cards, which change under another key.
    const answer = await this.platform.send<{ billingschemes: object[] }>('get', url, { cache, joins: 'pending' });
    return answer.billingschemes.map((scheme) => new BillingScheme(scheme));
  }

  /**
   * Asks with a POST, so the card number and PIN travel in the body and not in the URL, and the
   * response is neither stored nor shared. The token is taken only from a real `User` instance; a
   * plain object with the same fields counts as no user.
   */
  async giftCardBalance(
    basket: RefTo<Basket>,
    cardNumber: string,
    pin: string,
    scheme: RefTo<BillingScheme>,
    user?: User | null,
    challengeResponse?: string | null,
  ): Promise<GiftCardBalance> {
    const url = this.basketUrl(basket, path`/billingschemes/${idOf(scheme)}/retrievebalance`);
    const answer = await this.platform.send<object>('post', url, {
      query: [
        ...legacyToken('authtoken', user instanceof User ? user.authtoken : null),
        ...optionalPair('challenge_response', challengeResponse),
      ],
      body: { cardnumber: cardNumber, pin },
    });
    return new GiftCardBalance(answer);
  }

  /** Whether this gift card needs its PIN. */
  async binValidation(cardNumber: string, schemeId: Id): Promise<boolean> {
    // The base URL stays outside the `path` template, which encodes each inserted value and would
    // turn the slashes of an address into `%2F`.
    const url = this.baseUrl + path`/billingschemes/${schemeId}/binvalidation`;
    const body = { cardnumber: cardNumber };
    const answer = await this.platform.send<{ ispinrequired: boolean } | null>('post', url, { body });
    // An empty response, or one without the field, counts as "no PIN needed".
    return answer?.ispinrequired ?? false;
  }

  async getOloCheckoutPaymentToken(basket: Basket, authtoken?: string | null): Promise<OloCheckoutPaymentToken> {
    // A missing token is sent as an explicit null, because JSON would drop an undefined field from
    // the body.
    const request = { body: { authtoken: authtoken ?? null } };
    return new OloCheckoutPaymentToken(
      await this.platform.send<object>('post', this.basketUrl(basket, '/checkout'), request),
    );
  }

  async getTokenizedTransaction(transactionId: string): Promise<TokenizedTransaction[]> {
    const url = CoreEnvironment.apiBaseUrl + path`/pci/tokens/${transactionId}`;
    const answer = await this.platform.send<object[]>('get', url, { joins: false });
    return answer.map((entry) => new TokenizedTransaction(entry));
  }

  /** A wallet payment with `olopay` doesn't use the card proxy, because it contains no card. */
  submitBasket(basket: Basket, payment: Payment): Promise<Order> {
    // With `supportsAPIv5` and `olopay` on, a "digitalwallet" payment gives false and goes to
    // `/submit`, while another billing method gives true and goes to the proxy. With `olopay` off,
    // the wallet uses the proxy, too. Without `supportsAPIv5`, the result is false for each
    // method.
    const byProxy =
      CoreEnvironment.supportsAPIv5 && !(CoreEnvironment.olopay && payment.billingmethod === 'digitalwallet');
    return this.pay(byProxy ? this.proxyUrl(basket) : this.basketUrl(basket, '/submit'), payment);
  }

  /**
   * Posts straight to the basket's `/submit`, whatever the settings and the billing method are.
   */
  makeBasketPayment(basket: Basket, payment: Payment): Promise<Order> {
    return this.pay(this.basketUrl(basket, '/submit'), payment);
  }

  multiplePayments(basket: Basket, payment: Payment): Promise<Order> {
    // This choice depends on a different setting than the one in `submitBasket`, so the two
    // methods can use different routes in the same environment.
    const url = CoreEnvironment.disablePciProxyEndpoints
      ? this.basketUrl(basket, '/submit/multiplepayments')
      : this.proxyUrl(basket);
    return this.pay(url, payment);
  }

  /** Whether a basket was ordered, also by an earlier guest. Throws if that is unknown. */
  async isSubmitted(basketId: string): Promise<boolean> {
    try {
      // If the basket can still be read, it hasn't been ordered. `joins: false` matters here,
      // because a shared response could be from just before the order.
      await this.platform.send('get', this.basketUrl(basketId), { joins: false });
      return false;
    } catch (failure) {
      // A failure that isn't a refusal, or that is a block, says nothing about the basket. It must
      // reach the caller, because "false" could lead to a second order.
      if (!isRefusal(failure) || isBlocked(failure)) throw failure;
      return isAlreadySent(failure);
    }
  }

  /** With `force`, loads the current state, not one from the last five minutes. */
  order(order: RefTo<Order>, user?: User | string | null, force = false): Promise<Order> {
    const id = idOf(order);
    // A forced load also drops the delivery status, so that the order and its status don't show
    // different moments. For order 7, this refreshes `order-7` and clears `7-deliverystatus`.
    const clear: CacheOptions = force ? { refresh: true, clear: [`${id}-deliverystatus`] } : {};
    // `joins: false` only prevents sharing a request that is pending or has just finished. Without
    // `force`, the response stored under the key can still be reused for 300 seconds.
    return this.platform.send('get', this.orderUrl(order), {
      cache: { seconds: 300, builder: 'order', key: `order-${id}`, ...clear },
      query: legacyToken('authToken', user && tokenOf(user)),
      joins: false,
    });
  }

  async deliveryStatus(order: RefTo<Order>): Promise<DeliveryStatus[]> {
    // Reused for a shorter time than the order itself, 60 instead of 300 seconds. `order` with
    // `force` and `forgetOrder` spell out the same key, so a change here must be made there, too.
    const cache: CacheOptions = { seconds: 60, key: `${idOf(order)}-deliverystatus` };
    const url = this.orderUrl(order, '/deliverystatus');
    const answer = await this.platform.send<{ deliveries: object[] | null }>('get', url, { cache });
    return modelsOf(DeliveryStatus, answer.deliveries);
  }

  /** Reopens a placed order as the current basket. */
  modifyOrder(order: RefTo<Order>): Promise<Basket> {
    // Clears everything that was stored for the earlier state, while the response itself carries
    // the `basket` key. The builder returns the finished basket, so nothing is constructed here.
    const cache: CacheOptions = { seconds: 600, builder: 'basket', key: 'basket', ...FORGET_ALL };
    return this.platform.send('post', this.orderUrl(order, '/edit'), { cache });
  }

  async cancelOrder(order: RefTo<Order>): Promise<Order> {
    // The options only clear and name neither key nor builder. The response arrives as a plain
    // body, and the next `order` call has to load the order again.
    const request = { cache: forgetOrder(order), body: {} };
    return new Order(await this.platform.send<object>('post', this.orderUrl(order, '/cancel'), request));
  }

  async submitUserArrived(order: RefTo<Order>): Promise<Order> {
    const request = { cache: forgetOrder(order), body: { arrival: 'arrived' } };
    return new Order(await this.platform.send<object>('post', this.orderUrl(order, '/arrival'), request));
  }

  /** Starts the preparation of an order that the platform holds. */
  async submitManulFire(
    order: RefTo<Order>,
    mode?: HandoffMode | null,
    customFieldValues?: unknown[] | null,
  ): Promise<Order> {
    // Only an `Order` instance can supply the default mode below, so a bare id leads to an empty
    // body. An empty array of custom fields is truthy and therefore still counts as a choice.
    const choice = order instanceof Order && (order.restaurant?.allowhandoffchoiceatmanualfire || customFieldValues);
    // Without a `mode`, the order's own mode is sent. For example, an `Order` with
    // `customFieldValues` of `[]` and no mode sends `getDeliveryMode()` and an empty list.
    const body = choice
      ? { handoffmode: mode || (order as Order).getDeliveryMode(), customfieldvalues: customFieldValues ?? [] }
      : {};
    const answer = await this.platform.send<{ order: object; success: unknown; message: unknown }>(
      'post',
      this.baseUrl + path`/orders/byid/${idOf(order)}/manualfire`,
      { cache: forgetOrder(order), body },
    );
    // The outcome is outside `order` in the response. It is merged in last, so it wins over fields
    // of the same name, and `message` becomes the order's `error`.
    return new Order({ ...answer.order, success: answer.success, error: answer.message });
  }

  async createUserFromOrder(order: RefTo<Order>, password: string, optin = false): Promise<User> {
    const request = { body: { password, optin } };
    return new User(await this.platform.send<object>('post', this.orderUrl(order, '/createuser'), request));
  }

  async recent(user?: User | string | null, force = false): Promise<Order[]> {
    // A guest has no history, so null, undefined or an empty token gives an empty list without a
    // request.
    if (!user) return [];
    return this.platform.send('get', this.userUrl(user, '/recentorders'), {
      cache: { seconds: 300, builder: 'recent', key: 'recent', refresh: force },
      query: legacyToken('authToken', tokenOf(user)),
    });
  }

  /**
   * Returns a member's orders after their sign-out. Uses their own token, and doesn't cache or share the response.
   */
  recentOf({ authToken }: User): Promise<Order[]> {
    // The builder is the only cache option, so the orders become models, but no key or lifetime is
    // sent. The token goes in the header, and the path names no member.
    return this.platform.send('get', `${this.baseUrl}/users/recentorders`, {
      cache: { builder: 'recent' },
      headers: [['Authorization', `Bearer ${authToken?.token}`]],
      joins: false,
    });
  }

  favoriteOrders(user: User | string, force = false): Promise<FavoriteOrder[]> {
    return this.platform.send('get', this.userUrl(user, '/faves'), {
      cache: { ...FAVORITES, builder: 'favorite', refresh: force },
      query: legacyToken('authToken', tokenOf(user)),
    });
  }

  async addFavoriteOrder(user: User, basket: RefTo<Basket>, description: string): Promise<FavoriteOrder[]> {
    // `refresh` together with the key of `favoriteOrders` notes the change, so a read right after
    // it doesn't share an older list. No builder is named, so the models are made below.
    const answer = await this.platform.send<{ faves: object[] | null }>('post', this.userUrl(user, '/faves'), {
      cache: { ...FAVORITES, refresh: true },
      body: { basketid: idOf(basket), description },
    });
    return modelsOf(FavoriteOrder, answer.faves);
  }

  deleteFavoriteOrder(user: User, favorite: RefTo<FavoriteOrder>): Promise<unknown> {
    const cache: CacheOptions = { ...FAVORITES, refresh: true };
    return this.platform.send('delete', this.userUrl(user, path`/faves/${idOf(favorite)}`), { cache });
  }

  async favoriteLocations(user: User, force = false): Promise<Restaurant[]> {
    const url = this.userUrl(user, '/favelocations');
    const answer = await this.platform.send<{ favelocations: { restaurant: object | null }[] | null }>('get', url, {
      cache: { ...FAVORITE_PLACES, refresh: force },
      query: calendarWindow(7),
    });
    // An entry without a restaurant is dropped: `[{ restaurant: a }, { restaurant: null }]` gives
    // one model, because `flatMap` removes the empty array.
    return modelsOf(
      Restaurant,
      answer.favelocations?.flatMap(({ restaurant }) => restaurant ?? []),
    );
  }

  async addFavoriteLocation(user: User, restaurant: RestaurantRef): Promise<FavoriteRestaurantAnswer> {
    const cache: CacheOptions = { ...FAVORITE_PLACES, refresh: true };
    const url = this.userUrl(user, path`/favelocations/${idOf(restaurant)}`);
    return new FavoriteRestaurantAnswer(await this.platform.send<object>('post', url, { cache }));
  }

  deleteFavoriteLocation(user: User, restaurant: RestaurantRef): Promise<unknown> {
    const cache: CacheOptions = { ...FAVORITE_PLACES, refresh: true };
    return this.platform.send('delete', this.userUrl(user, path`/favelocations/${idOf(restaurant)}`), { cache });
  }

  async billingAccounts(user: User): Promise<UserBillingAccount[]> {
    const url = this.userUrl(user, '/billingaccounts');
    const answer = await this.platform.send<{ billingaccounts: object[] | null }>('get', url, { cache: CARDS });
    return modelsOf(UserBillingAccount, answer.billingaccounts);
  }

  deleteBillingAccount(user: User, account: RefTo<UserBillingAccount>): Promise<unknown> {
    // A billing account is identified by `accountid`, so `idOf` isn't used. A value that isn't an
    // object is taken as the id itself.
    const id = typeof account === 'object' ? account.accountid : account;
    // The checkout's payment methods contain the card, too.
    const cache: CacheOptions = { ...CARDS, refresh: true, ...FORGET_ALL };
    return this.platform.send('delete', this.userUrl(user, path`/billingaccounts/${id}`), { cache });
  }

  async deliveryAddresses(user: User, force = false): Promise<UserDeliveryAddress[]> {
    const cache: CacheOptions = { ...ADDRESSES, refresh: force };
    const url = this.userUrl(user, '/userdeliveryaddresses');
    const answer = await this.platform.send<{ deliveryaddresses: object[] | null }>('get', url, { cache });
    return modelsOf(UserDeliveryAddress, answer.deliveryaddresses);
  }

  deleteDeliveryAddress(user: User, address: UserDeliveryAddress): Promise<unknown> {
    const cache: CacheOptions = { ...ADDRESSES, refresh: true };
    return this.platform.send('delete', this.userUrl(user, path`/userdeliveryaddresses/${address.id}`), {
      cache,
    });
  }

  async getSavedProducts(user: User, force = false): Promise<SavedProductsAnswer> {
    const cache: CacheOptions = { seconds: 600, key: 'savedproducts', refresh: force };
    const answer = await this.platform.send<{ savedproducts: object[] | null }>('get', this.savedProductsUrl(user), {
      cache,
    });
    // Keeps the other fields of the response and replaces only the list with models.
    return { ...answer, savedproducts: modelsOf(SavedProduct, answer.savedproducts) };
  }

  async addSavedProduct<T extends object = SavedProductItem>(user: User, product: T): Promise<{ product: T; id?: Id }> {
    // Clears the list's key instead of refreshing it, because this response describes the one new
    // product and mustn't be stored as the list.
    const request: PlatformRequest = { cache: { clear: ['savedproducts'] }, body: product };
    // `product` comes last, so the caller gets back its own object even if the response has a
    // field of that name.
    return { ...(await this.platform.send<object>('post', this.savedProductsUrl(user), request)), product };
  }

  async deleteSavedProduct(user: User, savedProduct: RefTo<SavedProduct>): Promise<object> {
    const url = this.savedProductsUrl(user) + path`/${idOf(savedProduct)}`;
    await this.platform.send('delete', url, { cache: { clear: ['savedproducts'] } });
    // The platform's response is ignored. A failed deletion still rejects in the line above.
    return {};
  }

  async qualifyingRewards(user: User, vendor: RestaurantRef): Promise<OloReward[]> {
    const answer = await this.platform.send<{ rewards: object[] | null }>(
      'get',
      this.userUrl(user, '/qualifyingrewards'),
      {
        cache: { seconds: 600, key: 'qualifyingrewards' },
        query: [['vendorid', String(idOf(vendor))]],
      },
    );
    return modelsOf(OloReward, answer.rewards);
  }

  sendEmail(feedback: object): Promise<unknown> {
    return this.platform.send('post', `${this.baseUrl}/reviews/notify`, { query: clientId(), body: feedback });
  }

  getApplePaySession({ validationUrl }: { validationUrl: string }): Promise<unknown> {
    const request = { query: clientId(), body: { validationUrl } };
    return this.platform.send('post', `${this.baseUrl}/apple-pay/create-session`, request);
  }

  /**
   * The common end of the three payment methods. A POST without `joins` is never merged with an
   * identical one, so calling this twice sends two payments; callers must prevent a double submit.
   */
  private async pay(url: string, payment: Payment): Promise<Order> {
    // An order can change the basket, the history and the saved cards at once, so the whole cache
    // is cleared. `patience` is in milliseconds and replaces the usual time limit.
    const request = { cache: FORGET_ALL, body: payment, patience: 60 * SECOND };
    return new Order(await this.platform.send<object>('post', url, request));
  }

  /** The URL of the card proxy, which replaces the app's aliases with the real card numbers. */
  private proxyUrl(basket: Basket): string {
    return CoreEnvironment.apiBaseUrl + path`/pci/submit/${basket.id}`;
  }

  /**
   * Only the id is encoded. `rest` is appended as it is, so it must start with a slash and have
   * its own values encoded: order 7 with `/cancel` gives `/orders/7/cancel`.
   */
  private orderUrl(order: RefTo<Order>, rest = ''): string {
    return this.baseUrl + path`/orders/${idOf(order)}` + rest;
  }

  /**
   * The member's token is a segment of the path, so a `User` passed here needs an `authtoken`.
   */
  private userUrl(user: User | string, rest: string): string {
    return this.baseUrl + path`/users/${tokenOf(user)}` + rest;
  }

  private savedProductsUrl(user: User): string {
    // With `supportsAPIv5`, the path is the same for each member and `user` isn't used.
    return CoreEnvironment.supportsAPIv5 ? `${this.baseUrl}/users/savedproducts` : this.userUrl(user, '/savedproducts');
  }

  // For other brands.
  async migration(email: string): Promise<void> {
    await this.platform.send('get', `${this.baseUrl}/migration`, { query: [['email', email]] });
  }

  async getWorldpayIds(): Promise<TransactionIdAnswer> {
    const url = `${CoreEnvironment.apiBaseUrl}/transactionId`;
    // Each response has a new number.
    return new TransactionIdAnswer(await this.platform.send<object>('get', url, { joins: false }));
  }
}

/**
 * A string is taken as the token itself, so callers may pass either form.
 */
function tokenOf(user: User | string): string | null {
  return typeof user === 'string' ? user : user.authtoken;
}

/** Options that delete the cached responses with this order. */
function forgetOrder(order: RefTo<Order>): CacheOptions {
  const id = idOf(order);
  // These must match the keys in `order`, `recent` and `deliveryStatus`. Order 7 gives `order-7`,
  // `recent` and `7-deliverystatus`; a key left out would keep showing the order's old state.
  return { clear: [`order-${id}`, 'recent', `${id}-deliverystatus`] };
}

function clientId(): Pairs {
  return [['clientid', String(CoreEnvironment.apiClientId)]];
}
