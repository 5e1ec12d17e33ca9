import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { Order } from '../models/order.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType as Type } from '../state/app-state';
import { Dispatched } from '../state/dispatcher';
import { OrderCancelledEvent } from '../state/event.models';
import { rememberedOrder } from '../state/remembered-order';
import { connectionBack } from '../util/connection-back';
import { RefusalNumber, isRefusal, orderingFailure } from '../util/ordering-failure';
import { pause } from '../util/pause';
import { SECOND } from '../util/within';
import { AppStateListsBase } from './app-state-lists.base';
import { inTurn } from './in-turn.decorator';
import { OrderRelease, isOfThisHour } from './order-release.service';
import { markOrder } from './order-under-way';

/** The connection may only be gone for a moment. */
const LOOKS_FOR_LOST = [0, 3 * SECOND, 10 * SECOND];

/**
 * The one way in which pages and services change the app's state. It comes in layers, one topic a file: setters, frame,
 * locations, stored basket, basket, hand-off, price, user, account, lists, and here checkout and placed orders.
 */
@Injectable({ providedIn: 'root' })
export class AppStateActions extends AppStateListsBase {
  private readonly release = inject(OrderRelease);

  constructor() {
    super();
    this.release.released.pipe(takeUntilDestroyed()).subscribe(() => this.reloadRecentOrders());
  }

  /**
   * Places the order, by `submit` if the payment sends it itself. Once the platform has answered, the order exists, and
   * nothing that follows may make it look failed. `submit` must not wait for a change of the basket: those come after it.
   */
  @inTurn
  async checkout(payment: SubmitPayment, submit?: (() => Promise<Order>) | null): Promise<Order> {
    // She may come straight from another tab, in which she has changed the bag.
    this.session.takeInStored();
    await this.restoreBasket();
    const { authentication: user } = this.state;
    // Into the caller's own record, from which `submit` may read.
    if (user) Object.assign(payment, { authtoken: user.authtoken, usertype: 'user' });
    const { basket } = this.state;
    let order: Order;
    try {
      // By the client itself, not by that of the turn: an order may take longer than a change of the basket.
      const { oloOrderingService: ordering } = this.outside;
      const answer = submit ? submit() : ordering.multiplePayments(this.requireBasket(), payment);
      if (user) markOrder(answer);
      order = await answer;
    } catch (failure) {
      // A refusal tells nothing of an earlier try whose answer was lost.
      if (!isRefusal(failure)) {
        this.isAnswerLost = true;
        await connectionBack();
      }
      order = (await this.checkAfterRefusal()) ?? this.fail(failure);
    }
    this.isAnswerLost = false;
    await this.quietly(() => this.orderPlaced(payment, order, basket?.id));
    return order;
  }

  async getRecentOrders(force?: boolean): Promise<Dispatched<Order[]>> {
    const { recent: known, authentication } = this.state;
    const action = await this.loadOwn(Type.RECENT, () => this.oloOrderingService.recent(authentication, force));
    if (authentication) this.release.findLost(action.payload, known);
    return action;
  }

  async cancelRecentOrder(order: Order): Promise<Order | undefined> {
    const cancel = () => this.oloOrderingService.cancelOrder(order);
    const answer = await this.recorded(() => this.sureOf(order, cancel, ({ status }) => status === 'Canceled'));
    if (!answer) return undefined;
    this.eventStateActions.cancel(new OrderCancelledEvent({ orderResponse: order }));
    if (!this.state.authentication) return answer;
    // The reward that went with the order is hers again, and she may want it for the next one.
    this.inBackground((facade) => facade.getPunchhUser(null, '0'));
    await this.quietly(() => this.getRecentOrders(true));
    return answer;
  }

  /** Opens a placed order again: its lines become the basket. */
  @inTurn
  async modifyRecentOrder(order: Order): Promise<void> {
    await this.load(Type.SET_BASKET, () => this.oloOrderingService.modifyOrder(order));
    if (order.isCurbside()) await this.recorded(() => this.makeCurbside());
  }

  /** Tells the kitchen to begin with an order that waits for the guest's word. Fails with the whole failure, not its body. */
  async submitManualFire(
    order: Order,
    mode?: HandoffMode | null,
    customFieldValues?: unknown[] | null,
  ): Promise<Order> {
    try {
      return await this.release.release(order, mode, customFieldValues);
    } catch (failure) {
      this.handleActionError(failure);
      throw failure;
    }
  }

  async sendCurbsideArrivalEventToAPI(order: Order): Promise<void> {
    const tell = () => this.oloOrderingService.submitUserArrived(order);
    const isTold = ({ arrivalstatus }: Order) => arrivalstatus?.toLowerCase() === 'arrived';
    const { oloid } = await this.recorded(() => this.sureOf(order, tell, isTold));
    const { curbsideArrivalOrders: arrivals } = this.state;
    if (!arrivals.some((other) => other.oloid === oloid)) {
      this.dispatch(Type.CURBSIDE_ARRIVAL_ORDERS, [...arrivals, { oloid }]);
    }
    this.reloadRecentOrders();
  }

  private async orderPlaced(payment: SubmitPayment, order: Order, sent?: string): Promise<void> {
    const { selectedLocation: restaurant } = this.state;
    // Its restaurant says whether the hand-off has to be named.
    this.release.take(new Order({ ...order, restaurant: restaurant?.id === order.vendorid ? restaurant : undefined }));
    // She may have logged out in another tab while it was on its way.
    this.session.takeInOtherSession();
    const { basket, selectedLocation, authenticationOauth } = this.state;
    if (CoreEnvironment.sessionm && authenticationOauth) this.inBackground((facade) => facade.getSessionMUser());
    this.viewedConfirmationPage(false);
    this.eventStateActions.setRWGToken(null);
    // Whoever comes after her log-out may have begun another one.
    if (basket && basket.id === sent) {
      this.dispatch(Type.SET_LAST_SESSION_ORDER, rememberedOrder(basket, selectedLocation, payment, order));
    }
    // She has her order: nothing of this may keep her from seeing it.
    this.inBackground((facade) => facade.readPoints());
  }

  private async readPoints(): Promise<void> {
    await this.quietly(() => this.refreshGorvelUser());
    if (!CoreEnvironment.punchh || !this.state.authentication) return;
    this.inBackground((facade) => facade.getWalletRewards());
    this.inBackground((facade) => facade.getPurchasableRewards());
  }

  /**
   * The refusal may lie in the basket, or the order may exist although its answer was lost: the page says which. A member's
   * order is on her list, and then counts as answered.
   */
  private async checkAfterRefusal(): Promise<Order | undefined> {
    const { basket } = this.state;
    if (!basket) return undefined;
    try {
      this.dispatch(Type.SET_BASKET, await this.oloOrderingService.validate(basket));
      this.setBasketWasValidated(true);
    } catch (refusal) {
      const isSent = orderingFailure(refusal).num === RefusalNumber.AlreadySent && !!this.state.authentication;
      const order = isSent ? await this.quietly(() => this.newestOrderOf(basket, this.state.recent)) : undefined;
      if (order) return order;
      await this.getBasket(true, { tellSent: false });
    }
    return undefined;
  }

  /**
   * The member's newest order, if this basket may have become it. She may order the same every day: it is none of the known
   * ones, and after an hour she doesn't wait for her food any longer.
   */
  private async newestOrderOf({ vendorid, total }: Basket, known?: Order[] | null): Promise<Order | undefined> {
    const [newest] = (await this.getRecentOrders(true)).payload;
    const isAlike = newest?.vendorid === vendorid && newest.total === total;
    if (!isAlike || known?.some(({ id }) => id === newest.id)) return undefined;
    return isOfThisHour(newest) ? newest : undefined;
  }

  /** An answer may be lost after the platform has acted, or another tab was first: then the order itself says that it is done. */
  private async sureOf(order: Order, change: () => Promise<Order>, isDone: (now: Order) => boolean): Promise<Order> {
    try {
      return await change();
    } catch (failure) {
      const now = await this.quietly(() => this.oloOrderingService.order(order, this.state.authentication, true));
      if (now && isDone(now)) return now;
      throw failure;
    }
  }

  protected async findLostOrders(user: User): Promise<void> {
    for (const wait of LOOKS_FOR_LOST) {
      await pause(wait);
      try {
        return this.release.findLost(await this.oloOrderingService.recentOf(user));
      } catch (failure) {
        this.loggerService.error('The orders of a member who has left could not be read', failure);
        if (isRefusal(failure)) return;
      }
    }
  }

  protected reloadRecentOrders(): void {
    if (this.state.authentication) this.inBackground((facade) => facade.getRecentOrders(true));
  }
}
