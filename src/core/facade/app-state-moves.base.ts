import { Id } from '../api/olo-basket-client.base';
import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { OrderCustomField } from '../models/custom-field.model';
import { DeliveryAddress } from '../models/delivery.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { OrderOrigin } from '../models/order-origin';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { AppStateActionType as Type } from '../state/app-state';
import { connectionHelp } from '../util/connection-help';
import { hasRefusalNumber, isBlocked, isRefusal, isWithoutResponse, orderingFailure } from '../util/ordering-failure';
import { tellGuest } from './alerts';
import { AppStatePriceBase } from './app-state-price.base';
import { BasketAction, hasLines, isOfOtherSession } from './app-state-stored-basket.base';
import { copiedLine, hiddenLines, modeOfCopy } from './basket-copy';
import { containsLine, hasHandOff, missingLines } from './made-changes';
import { missingNames, missingParts } from './missing-items';
import { queued, queuedSignIn } from './queued.decorator';

/**
 * The part of `AppStateActions` that handles a whole basket: moves and restores it, and copies it or an old order. See
 * docs/basket-states.md.
 */
export abstract class AppStateMovesBase extends AppStatePriceBase {
  /**
   * Moves the basket to another restaurant. `itemsnottransferred` names what couldn't be moved. If the lines cause a
   * refusal, moves the basket without them, unless `keepsLines` is set. After a failure, restores the old basket.
   */
  @queued
  async transferBasket(
    location: Restaurant | Id,
    mode?: HandoffMode | null,
    address?: Partial<DeliveryAddress> | null,
    { keepsLines = false } = {},
  ): Promise<BasketAction> {
    await this.tryTo('restore the bag before its move', () => this.restoreBasket());
    // Without its current lines, the basket couldn't be restored.
    if (this.isBasketUnread()) await this.readFirst();
    const before = this.state;
    const { basket } = before;
    const isForPickup = !!mode && Basket.isPickupMode(mode);
    const { payload: restaurant } = await this.setLocation(location);
    // Store the old basket first, because a reload may interrupt the next steps.
    this.dispatch(Type.SET_BASKET_TO_RESTORE, before.basketToRestore ?? basket);
    try {
      const action = await this.moving(async () => {
        if (isForPickup && basket && !basket.isPickup() && basket.restaurant?.canpickup) await this.makePickup();
        return this.moveLines(restaurant, mode, address, { keepsLines });
      });
      this.dispatch(Type.SET_BASKET_TO_RESTORE, null);
      return action;
    } catch (failure) {
      await this.tryTo('restore the bag after a failed move', () => this.restoreBasket());
      this.chooseAgain(before);
      return this.fail(failure);
    }
  }

  /**
   * Undoes a move that has failed, or was interrupted by a reload. After an interrupted sign-in, replaces the basket if it
   * belongs to the member. Throws if that fails. Then the next operation that needs the platform's basket tries again.
   */
  @queued
  async restoreBasket(): Promise<void> {
    const { basketToRestore: before } = this.state;
    if (!before || !this.isToRestore()) return;
    try {
      await this.moving(() => this.restoreOldBasket(before));
    } catch (failure) {
      const { basketToRestore: old, selectedLocation } = this.state;
      if (!old) throw failure;
      const restaurant = old.restaurant ?? (selectedLocation?.id === old.vendorid ? selectedLocation : undefined);
      this.showUnsure(new Basket({ ...old, restaurant }));
      throw new Error(`Your bag is not restored yet. ${connectionHelp()}`, { cause: failure });
    } finally {
      this.clearNonTransferable();
    }
    this.dispatch(Type.SET_BASKET_TO_RESTORE, null);
  }

  /**
   * Replaces the basket by one with the items of an order or a favourite, and with the order's curbside pickup or
   * delivery. A refused address is left out. `ignoreUnavailable` leaves out unavailable items. After any other failure,
   * the old basket stays. If the member signs out meanwhile, no alert shows the failure.
   */
  @queued
  async createBasketFromOrder(source: Order | FavoriteOrder, ignoreUnavailable?: boolean): Promise<BasketAction> {
    try {
      // Load restaurant and menu meanwhile, because the bag needs both.
      this.inBackground('load the restaurant', (facade) => facade.gorvelLocationService.location(source.vendorid));
      this.inBackground('load the menu', (facade) => facade.oloOrderingService.menu(source.vendorid));
      const basket = await this.createOwn(() =>
        this.session.whileSignedIn(async () => {
          const copy = await this.copyOrder(source, ignoreUnavailable);
          // The new basket must not replace the old one before its menu is loaded.
          await this.setLocation(copy.vendorid);
          return copy;
        }),
      );
      const action = this.dispatch(Type.SET_BASKET, basket);
      await this.tryTo('reload the bag after a reorder', () => this.refreshBasket());
      const origin = source instanceof FavoriteOrder ? OrderOrigin.FAVORITE : OrderOrigin.REORDER;
      this.orderStarted(this.state.basket ?? basket, origin);
      return action;
    } catch (failure) {
      this.loggerService.error('No bag could be made from the order', failure);
      return this.fail(failure);
    }
  }

  /** Deletes the lines whose products the menu hides. `basket` is the stored one. */
  @queued
  async removeHiddenProducts(basket: Basket): Promise<void> {
    for (const line of hiddenLines(basket, await this.restaurantOf(basket))) await this.deleteFromBasket(line);
  }

  /** Creates a copy of the stored basket for the current member or guest. */
  @queued
  async initializeBasket(): Promise<void> {
    // Load the current lines before they are copied.
    if (this.isBasketUnread()) await this.getBasket(true);
    const old = this.state.basket;
    if (!old?.products) return;
    const mode = modeOfCopy(old, old.restaurant ?? this.state.selectedLocation, this.brandModes);
    await this.createBasket(old.vendorid, old.timewanted, mode, old.deliveryaddress);
    const isHeld = old.inManualFireMode();
    if (isHeld) await this.setTimeWanted(null, isHeld);
    if (!old.isEmpty()) {
      await this.addToBasket(old.products.map(copiedLine));
      if (old.coupon?.couponcode) await this.applyCoupon(old.coupon.couponcode);
    }
    if (old.isCurbside()) await this.copyCurbsideFields(old);
  }

  /**
   * Sends a sign-in, and passes the response to `then`, unless the session has ended meanwhile. Queued, because the
   * platform assigns the basket to the member, and then refuses changes without the member's token.
   *
   * Stores the basket first, because after a lost response or a reload, the platform refuses it to the guest. Then
   * `restoreBasket` replaces it by a copy.
   */
  @queuedSignIn
  protected async assigning<T, Result>(
    signIn: () => Promise<T>,
    then: (answer: T, facade: this) => Promise<Result>,
  ): Promise<Result | undefined> {
    const { basketToRestore: before = null, basket } = this.state;
    const isOrder = this.orders.isFollowed(basket?.id);
    if (hasLines(basket) && !isOrder) this.dispatch(Type.SET_BASKET_TO_RESTORE, before ?? basket);
    try {
      const result = await this.moving(() => this.session.ifSameSession(signIn, (answer) => then(answer, this)));
      this.dispatch(Type.SET_BASKET_TO_RESTORE, before);
      return result;
    } catch (failure) {
      if (isRefusal(failure)) this.dispatch(Type.SET_BASKET_TO_RESTORE, before);
      this.inBackground('restore the bag after a failed sign-in', (facade) => facade.restoreBasket());
      throw failure;
    }
  }

  /** Creates a basket on the platform, and returns it when it is complete. Doesn't change the app's basket. */
  private async copyOrder(source: Order | FavoriteOrder, ignoreUnavailable?: boolean): Promise<Basket> {
    const { authentication } = this.state;
    let basket = await this.oloOrderingService.createBasketFromOrder(source, authentication, { ignoreUnavailable });
    const restaurant = await this.restaurantOf(basket);
    for (const line of hiddenLines(basket, restaurant)) {
      const rest = await this.oloOrderingService.deleteFromBasket(basket, line);
      // If the browser has repeated the request, the second one is refused.
      if (rest.errors?.length && containsLine(line, rest)) throw rest.errors;
      basket = rest;
    }
    return source instanceof Order ? this.withHandOffOf(source, basket, restaurant) : basket;
  }

  /** Sets the order's curbside pickup or delivery. Keeps the basket's own hand-off if the address is refused. */
  private async withHandOffOf(order: Order, basket: Basket, restaurant: Restaurant): Promise<Basket> {
    const { deliveryaddress: address } = order;
    if (order.isCurbside() && restaurant.supportscurbside) return this._setDeliveryMode('curbside', basket);
    if (!order.isDelivery() || !address || basket.isEmpty() || !restaurant.canDeliver()) return basket;
    try {
      return await this.withHandOff(basket, restaurant.getDeliveryMode(), address);
    } catch (failure) {
      if (!isRefusal(failure)) throw failure;
      return basket;
    }
  }

  private async restaurantOf({ restaurant, vendorid }: Basket): Promise<Restaurant> {
    return restaurant ?? this.lookUp(vendorid);
  }

  private async moveLines(
    restaurant: Restaurant,
    mode?: HandoffMode | null,
    address?: Partial<DeliveryAddress> | null,
    { keepsLines = false } = {},
  ) {
    try {
      await this.move(restaurant);
    } catch (refusal) {
      if (keepsLines) throw refusal;
      await this.emptyBasket(refusal);
      await this.move(restaurant);
    }
    const moved = await this.changed((basket) => this.withHandOff(basket, mode, address), hasHandOff(mode, address));
    const action = this.storeMovedBasket(moved);
    await this.tryTo('remove hidden products from the bag', () => this.removeHiddenProducts(moved));
    this.orderStarted(moved, OrderOrigin.TRANSFER);
    return action;
  }

  private async moving<T>(steps: () => Promise<T>): Promise<T> {
    const { isMoving } = this;
    this.isMoving = true;
    try {
      return await steps();
    } finally {
      // A sign-in may run during a slow move.
      this.isMoving = isMoving;
    }
  }

  private async move(restaurant: Restaurant): Promise<void> {
    const { products } = this.requireBasket();
    const isThere = ({ vendorid }: Basket) => vendorid === restaurant.id;
    const moved = await this.changed(
      (basket) => (isThere(basket) ? basket : this.oloOrderingService.transfer(basket, restaurant)),
      isThere,
    );
    const names = [...moved.itemsnottransferred, ...this.convertItemsNotTransferred(moved)];
    // If the browser has repeated the request, the second response names no items.
    const hasLost = !names.length && moved.products.length < products.length;
    this.storeMovedBasket(moved, hasLost ? missingNames(products, moved.products) : names);
  }

  /** Deletes the lines if they have caused the refusal; otherwise throws the refusal. */
  private async emptyBasket(refusal: unknown): Promise<void> {
    const isForLines = /Please make a selection|currently unavailable/.test(orderingFailure(refusal).message);
    const basket = this.requireBasket();
    if (!isForLines || basket.isEmpty()) throw refusal;
    for (const line of basket.products) {
      const deletion = this.changed(
        (current) => this.oloOrderingService.deleteFromBasket(current, line),
        (now) => !containsLine(line, now),
      );
      // A line that can't be deleted would prevent the move again.
      const rest = await deletion.catch((failure) => Promise.reject(Array.isArray(failure) ? refusal : failure));
      this.storeMovedBasket(rest, [line.name]);
    }
  }

  /**
   * Makes the platform's basket equal to `stored`, which may be from storage. Usually, only the restaurant differs.
   * Informs the guest of what the platform refuses.
   */
  private async restoreOldBasket(stored: Basket): Promise<void> {
    const restaurant = await this.lookUp(stored.vendorid);
    const before = new Basket({ ...stored, restaurant });
    try {
      await this.readFirst();
      await this.moveBack(before, restaurant);
    } catch (failure) {
      // After a sign-in without a response, the basket belongs to the member, but the guest isn't signed in.
      if (!isOfOtherSession(failure)) throw failure;
      await this.startCopy(before);
    }
    await this.skipRefused(() => this.restoreLines(before));
    await this.skipRefused(() => this.restoreHandOff(before));
    await this.skipRefused(() => this.restoreTime(before));
    await this.skipRefused(() => this.copyCurbsideFields(before));
    await this.skipRefused(() => this.restoreDiscounts(before));
    await this.skipRefused(() => this.restoreTip(before));
    const missing = missingParts(before, this.requireBasket()).join(', ');
    if (missing) void tellGuest(this, { title: 'Your Bag', text: `These are not available any more: ${missing}.` });
  }

  /** Moves the basket back. If that is impossible, replaces it by an empty one at the old restaurant. */
  private async moveBack(before: Basket, restaurant: Restaurant): Promise<void> {
    const move = () => this.move(restaurant);
    try {
      // Try twice, because a new basket would lose what only the platform knows of the old one.
      await move().catch((failure) => (isRefusal(failure) ? Promise.reject(failure) : move()));
    } catch (failure) {
      // Without a connection, the next operation tries again.
      if (isWithoutResponse(failure) || isBlocked(failure)) throw failure;
      // Some restaurants accept no moved basket, not even their own.
      await this.startCopy(before);
    }
  }

  /** Replaces the basket by an empty one. If the next steps fail, or a reload interrupts them, they are repeated. */
  private async startCopy(before: Basket): Promise<void> {
    const create = () => this.oloOrderingService.createBasket(before.vendorid, this.state.authentication);
    const basket = await this.createOwn(create);
    this.dispatch(Type.SET_BASKET, basket);
    this.dispatch(Type.SET_BASKET_TO_RESTORE, new Basket({ ...before, id: basket.id }));
  }

  /**
   * Runs a step of the restoration. The next step follows after a refusal, but not after any other failure. If a sign-in
   * has assigned the basket meanwhile, the restoration must start again with a copy.
   */
  private async skipRefused(step: () => Promise<unknown>): Promise<void> {
    try {
      await step();
    } catch (failure) {
      if (!isRefused(failure) || isOfOtherSession(failure)) throw failure;
    }
  }

  /** Restores lines that have lost options in the move, or are missing. */
  private async restoreLines(before: Basket): Promise<void> {
    const { products } = this.requireBasket();
    for (const line of missingLines(products, before.products)) await this.deleteFromBasket(line);
    const lost = missingLines(before.products, products).map(copiedLine);
    if (!lost.length) return;
    try {
      await this.addToBasket(lost);
    } catch (failure) {
      if (lost.length === 1 || !isRefused(failure)) throw failure;
      // The platform adds all lines or none. So add each line alone, because only some are refused.
      for (const line of lost) await this.skipRefused(() => this.addToBasket([line]));
    }
  }

  private async restoreHandOff({ deliverymode: mode, deliveryaddress: address }: Basket): Promise<void> {
    const isSame = hasHandOff(mode, address);
    const handOff = (now: Basket) => (isSame(now) ? now : this.withHandOff(now, mode, address));
    this.dispatch(Type.SET_BASKET, await this.changed(handOff, isSame));
  }

  private async restoreTime(before: Basket): Promise<void> {
    const [now, wanted] = [this.requireBasket(), before.timewanted];
    if (now.timemode === before.timemode && now.timewanted?.valueOf() === wanted?.valueOf()) return;
    const isHeld = before.inManualFireMode();
    await (isHeld || wanted ? this.setTimeWanted(wanted, isHeld) : this.setAsap());
  }

  private async restoreTip({ tip }: Basket): Promise<void> {
    if (this.requireBasket().tip !== tip) await this.applyTip(this.state.tipIndex, tip);
  }

  private async copyCurbsideFields({ customfields: fields = [] }: Basket): Promise<void> {
    for (const { label, value, scope } of fields) {
      const { id, customfields = [] } = this.requireBasket();
      const field = customfields.find((other) => other.label === label);
      if (field && value && field.value !== value && scope?.includes('curbside')) {
        await this.setCustomField(new OrderCustomField({ ...field, value }), id);
      }
    }
  }
}

/** Whether the platform has refused a change, maybe with a list of refused lines. */
function isRefused(failure: unknown): boolean {
  return Array.isArray(failure) || hasRefusalNumber(failure);
}
