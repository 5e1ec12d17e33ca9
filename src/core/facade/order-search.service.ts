import { Injectable, inject } from '@angular/core';
import { Subject, exhaustMap, filter, firstValueFrom, merge, timer } from 'rxjs';
import { MemberSession } from '../api/member-session.service';
import { OloOrderingService } from '../api/olo-ordering.service';
import { isIncomplete } from '../api/transformer.service';
import { Basket } from '../models/basket.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { User } from '../models/user.model';
import { retryEvents } from '../native/retry-events';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { memberKey } from '../state/member';
import { zonedTime } from '../util/date';
import { isBlocked, isRefusal } from '../util/ordering-failure';
import { platformNow } from '../util/platform-time';
import { HOUR, SECOND, within } from '../util/within';
import { OrderRelease } from './order-release.service';

/** The sent basket with its restaurant and payment. */
export interface SentContent {
  readonly basket: Basket;
  readonly restaurant?: Restaurant | null;
  readonly payment: SubmitPayment;
  /** The ids of earlier orders. */
  readonly earlier: string[];
}

/** A basket that was sent, until the platform's decision is known. */
export interface SentBasket {
  readonly id: string;
  /** When the basket was sent, by the platform's clock. */
  readonly since: number;
  /** After a sign-out, only this record has the member's token. It is never stored, and serves only to find the order. */
  user?: User | null;
  /** Returns `undefined` if another tab or an earlier run has sent the basket, and the state no longer has it. */
  readonly content: () => SentContent | undefined;
}

/** Delays of the first searches for an order. Later searches follow the `retryEvents`. */
const FIRST_LOOKS = [0, 1, 3, 5, 10, 20, 40].map((seconds) => seconds * SECOND);
const LONGEST_LOOK = 30 * SECOND;

/**
 * Searches for orders without a response. Only the platform knows whether there is an order: the basket shows that it
 * was submitted, and the member's list of orders contains the order.
 */
@Injectable({ providedIn: 'root' })
export class OrderSearch {
  private readonly ordering = inject(OloOrderingService);
  private readonly accounts = inject(GorvelSSOProvider);
  private readonly release = inject(OrderRelease);
  private readonly session = inject(MemberSession);
  private readonly state = inject(AppStateSelectors).now;
  private readonly retries = retryEvents();
  private readonly wishes = new Subject<void>();

  /** Searches now for each order without a response, unless a search is under way. */
  lookNow(): void {
    this.wishes.next();
  }

  /**
   * Searches until the platform has decided about a basket, or until `isOver`. Resolves with the member's orders if the
   * basket was submitted, with `null` if it is still open after the `delay`, or with `undefined` after an hour without a
   * response.
   */
  find(sent: SentBasket, delay: number, isOver: () => boolean): Promise<Order[] | null | undefined> {
    const moments = merge(...FIRST_LOOKS.map((time) => timer(time)), this.retries, this.wishes);
    const began = performance.now();
    // Don't use `Date`, because the device's clock may be corrected during the search.
    const isLate = (limit: number) => performance.now() - began >= limit;
    return firstValueFrom(
      moments.pipe(
        exhaustMap(() => within(LONGEST_LOOK, this.look(sent)).catch(() => undefined)),
        filter((orders) => !!orders || isLate(orders === null ? delay : HOUR) || isOver()),
      ),
    );
  }

  /** Releases the orders that are found. Resolves with `undefined` if the result isn't known. */
  private async look(sent: SentBasket): Promise<Order[] | null | undefined> {
    const { id, user } = sent;
    try {
      if (!(await this.ordering.isSubmitted(id))) return null;
      // The list in the state may belong to the next member.
      const known = this.isSignedIn(user) ? this.state().recent : null;
      const orders = await this.loadOrders(user);
      this.release.releaseLost(orders, known);
      // An incomplete list may lack the order.
      return isIncomplete(orders) && !orderOf(sent, orders) ? undefined : orders;
    } catch (failure) {
      return isRefusal(failure) && !isBlocked(failure) ? [] : undefined;
    }
  }

  private async loadOrders(user?: User | null): Promise<Order[]> {
    if (!user) return [];
    if (this.isSignedIn(user)) {
      return (await this.session.putOwn(Type.RECENT, () => this.ordering.recent(user, true))).payload;
    }
    await this.accounts.renewToken?.(user);
    return this.ordering.recentOf(user);
  }

  private isSignedIn(user?: User | null): boolean {
    return memberKey(this.state().authentication) === memberKey(user);
  }
}

/**
 * Finds the basket's order by content, because orders have no basket id. The member may have similar orders, for example
 * from another device, so prefers the same lines, then the nearest time.
 */
export function orderOf({ since, content }: SentBasket, orders: Order[]): Order | undefined {
  const { basket, earlier = [] } = content() ?? {};
  const lines = basket?.products.map(({ id }) => id);
  // The device's clock may have been set back.
  const start = Math.min(since, platformNow());
  const alike = orders.filter(({ id, vendorid, total, timeplaced }) => {
    const isAlike = vendorid === basket?.vendorid && total === basket.total && !earlier.includes(id);
    return isAlike && zonedTime(timeplaced)?.add(1, 'hour').isAfter(start);
  });
  const distance = ({ timeplaced }: Order) => Math.abs(zonedTime(timeplaced)!.diff(since));
  alike.sort((one, other) => distance(one) - distance(other));
  return alike.find(({ products }) => products?.some(({ id }) => lines?.includes(id))) ?? alike[0];
}
