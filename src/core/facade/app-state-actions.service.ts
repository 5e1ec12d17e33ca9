import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { HandoffMode } from '../models/basket-mode';
import { Order } from '../models/order.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Dispatched } from '../state/dispatcher';
import { OrderCancelledEvent } from '../state/event.models';
import { AppRefusal } from '../util/app-refusal';
import { RefusalNumber, isAlreadySent } from '../util/ordering-failure';
import { Terms, isAgreed } from './agreed-terms';
import { bodyOf } from './app-state-frame.base';
import { AppStateListsBase } from './app-state-lists.base';
import { queued } from './queued.decorator';
import { OrderRelease } from './order-release.service';
import { OrderOutcome } from './orders-under-way.service';

const ALREADY_SENT = new AppRefusal({ num: RefusalNumber.AlreadySent });

interface OrderOptions {
  /** The terms that the guest has agreed to. If the basket has changed since, nothing is sent. */
  agreed?: Terms;
  /** For a payment that sends the order itself. Must not wait for changes of the basket, which wait for the order. */
  send?: (() => Promise<Order>) | null;
}

/**
 * Pages change the main slice of the state only with this class. Each layer has its own file: setters, frame,
 * locations, stored basket, basket, hand-off, price, moves, user, account, lists, and here checkout and placed orders.
 */
@Injectable({ providedIn: 'root' })
export class AppStateActions extends AppStateListsBase {
  private readonly release = inject(OrderRelease);
  private readonly baskets = inject(AppStateSelectors).basket;

  constructor() {
    super();
    this.release.released.pipe(takeUntilDestroyed()).subscribe(() => this.reloadRecentOrders());
    this.orders.placed.pipe(takeUntilDestroyed()).subscribe(() => {
      this.eventStateActions.setRWGToken(null);
      this.inBackground('reload points', (facade) => facade.readPoints());
    });
    this.orders.found.pipe(takeUntilDestroyed()).subscribe((outcome) => {
      if (outcome.kind === 'sent') this.tellSent(outcome.notice ?? ALREADY_SENT);
    });
    // Show the confirmation again at the next start, because the kitchen won't prepare this order.
    this.release.givenUp.pipe(takeUntilDestroyed()).subscribe((id) => {
      if (id === this.state.lastSessionOrder?.orderResponse?.id) this.viewedConfirmationPage(false);
    });
  }

  /** Places the order and returns the outcome. The basket of a placed order stays in the state. */
  async placeOrder(payment: SubmitPayment, options: OrderOptions = {}): Promise<OrderOutcome> {
    const { basket } = this.state;
    const { outcome } = await this.sendOrder(payment, options);
    const now = await outcome;
    if (now.kind !== 'refused') return now;
    // Update the basket, because a changed basket may be the reason.
    const check = this.state.basket?.id === basket?.id ? this.validateBasket() : undefined;
    const refusal = await check?.catch((failure: unknown) => failure);
    // An earlier attempt has become an order, and the app is searching for it.
    if (isAlreadySent(refusal) && now.later) return { kind: 'unclear', settled: now.later };
    this.handleActionError(now.failure);
    return { ...now, failure: bodyOf(now.failure) };
  }

  /**
   * Blocks other changes of the basket until the order has an outcome, or until the basket is replaced, for example for
   * the next guest. Returns the outcome in a record, because the queue would wait for a promise.
   */
  @queued
  private async sendOrder(
    payment: SubmitPayment,
    { agreed, send }: OrderOptions,
  ): Promise<{ outcome: Promise<OrderOutcome> }> {
    // The guest may have changed the bag in another tab just before.
    this.session.loadStoredState();
    try {
      if (this.isBasketUnread()) await this.readFirst();
      await this.prepareBasket();
    } catch (failure) {
      return { outcome: Promise.resolve({ kind: 'refused', failure }) };
    }
    const { basket, authentication: user } = this.state;
    if (agreed && !isAgreed(agreed, basket)) {
      const kind = this.orders.isOrdered(agreed.id) ? 'sent' : 'changed';
      return { outcome: Promise.resolve({ kind }) };
    }
    // Change the caller's object, because `send` may read it.
    if (user) Object.assign(payment, { authtoken: user.authtoken, usertype: 'user' });
    // Use a client without the queue's time limit, because an order may take longer than a change of the basket.
    const { oloOrderingService: ordering } = this.facadeOutsideQueue;
    const sent = this.requireBasket();
    const outcome = this.orders.follow(sent, payment, send ?? (() => ordering.multiplePayments(sent, payment)));
    const others = this.baskets.pipe(filter((now) => now?.id !== sent.id));
    const end = Promise.race([outcome, firstValueFrom(others, { defaultValue: null })]);
    await this.queue.waitFor(end).catch(() => undefined);
    return { outcome };
  }

  async getRecentOrders(force?: boolean): Promise<Dispatched<Order[]>> {
    const { recent: known, authentication } = this.state;
    const action = await this.loadOwn(Type.RECENT, () => this.oloOrderingService.recent(authentication, force));
    if (authentication) this.release.releaseLost(action.payload, known);
    return action;
  }

  async cancelRecentOrder(order: Order): Promise<Order> {
    const cancel = () => this.oloOrderingService.cancelOrder(order);
    const answer = await this.changeOrder(order, cancel, ({ status }) => status === 'Canceled');
    this.eventStateActions.cancel(new OrderCancelledEvent({ orderResponse: order }));
    if (!this.state.authentication) return answer;
    // The member gets the order's reward back, and may want to use it again.
    this.inBackground('reload points', (facade) => facade.getPunchhUser(null, '0'));
    await this.tryTo('reload recent orders', () => this.getRecentOrders(true));
    return answer;
  }

  /** Reopens a placed order as the current basket. */
  @queued
  async modifyRecentOrder(order: Order): Promise<void> {
    await this.load(Type.SET_BASKET, async () => {
      const basket = await this.oloOrderingService.modifyOrder(order);
      // Complete the basket before it replaces the old one.
      return order.isCurbside() && !basket.isCurbside() ? this._setDeliveryMode('curbside', basket) : basket;
    });
  }

  /** Starts an order that waits for the guest. Throws the whole failure, not only its body. */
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
    const { oloid } = await this.changeOrder(order, tell, isTold);
    const { curbsideArrivalOrders: arrivals } = this.state;
    if (!arrivals.some((other) => other.oloid === oloid)) {
      this.dispatch(Type.CURBSIDE_ARRIVAL_ORDERS, [...arrivals, { oloid }]);
    }
    this.reloadRecentOrders();
  }

  private async readPoints(): Promise<void> {
    if (CoreEnvironment.sessionm && this.state.authenticationOauth)
      this.inBackground('reload the loyalty profile', (facade) => facade.getSessionMUser());
    await this.tryTo('reload the profile', () => this.refreshGorvelUser());
    if (!CoreEnvironment.punchh || !this.state.authentication) return;
    this.inBackground('reload rewards', (facade) => facade.getWalletRewards());
    this.inBackground('reload rewards for points', (facade) => facade.getPurchasableRewards());
  }

  /** Changes the order. After a failure, checks whether this change or another tab's was successful. */
  private async changeOrder(
    order: Order,
    change: () => Promise<Order>,
    isDone: (now: Order) => boolean,
  ): Promise<Order> {
    try {
      return await change();
    } catch (failure) {
      const read = () => this.oloOrderingService.order(order, this.state.authentication, true);
      const now = await this.tryTo('check the order', read);
      return now && isDone(now) ? now : this.fail(failure);
    }
  }

  protected reloadRecentOrders(): void {
    if (this.state.authentication) this.inBackground('reload recent orders', (facade) => facade.getRecentOrders(true));
  }

  // For other brands.

  /** Like `placeOrder`, but waits while the outcome is unclear, and throws if there is no order to show. */
  async checkout(payment: SubmitPayment, submit?: (() => Promise<Order>) | null): Promise<Order> {
    let outcome = await this.placeOrder(payment, { send: submit });
    while (outcome.kind === 'unclear') outcome = await outcome.settled;
    if ('order' in outcome && outcome.order) return outcome.order.orderResponse!;
    throw 'failure' in outcome ? outcome.failure : ALREADY_SENT;
  }
}
