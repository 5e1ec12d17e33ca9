import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, OnDestroy, inject, signal } from '@angular/core';
import { Subject, Subscription } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { isIncomplete } from '../api/transformer.service';
import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { isWaitingForRelease, isStartedOrOver } from '../models/order-status';
import { Order } from '../models/order.model';
import { retryEvents } from '../native/retry-events';
import { CoreEnvironment } from '../settings/core-environment';
import { zonedTime } from '../util/date';
import { KeptMoments } from '../util/kept-moments';
import { pause } from '../util/pause';
import { platformNow } from '../util/platform-time';
import { HOUR, SECOND, within } from '../util/within';

const TRIES = 3;
const PAUSE = 2 * SECOND;
/** After this time, a hanging request no longer blocks the next one. */
const LONGEST_TRY = 20 * SECOND;

/** The attempts failed. `tried`: the app retries later. `given up`: it doesn't. */
type Missed = 'tried' | 'given up';

interface PendingRelease {
  /** Start of the hour in which the app retries; 0 after it has given the order up. */
  since: number;
  send: () => Promise<Order>;
  /** Stays set after a success, so that there is no second attempt. */
  attempt?: Promise<Order>;
}

/**
 * Starts the preparation of orders that the platform holds: those for now, and those that wait for the guest. Retries
 * for up to an hour, also after sign-outs and restarts. So the service stores the orders itself, because a sign-out
 * clears the app's state.
 */
@Injectable({ providedIn: 'root' })
export class OrderRelease implements OnDestroy {
  /** Emits the current state of each released order: started, or cancelled meanwhile. */
  readonly released = new Subject<Order>();
  /** Emits the id of each order that the app gives up. */
  readonly givenUp = new Subject<string>();
  /** The orders that the app couldn't release, by id. */
  readonly missed = signal<Readonly<Record<string, Missed | undefined>>>({});

  private readonly ordering = inject(OloOrderingService);
  private readonly retries = retryEvents();
  private readonly unbegun = new KeptMoments('unbegun-orders');
  private waiting?: Subscription;
  private readonly pending = new Map<string, PendingRelease>();
  private listedAt = -Infinity;

  constructor() {
    for (const [id, since] of Object.entries(this.unbegun.all())) {
      this.pending.set(id, { since, send: () => this.ordering.submitManulFire(id) });
    }
    // A request may need the facade, which is still being created.
    if (this.pending.size) queueMicrotask(() => this.tryAgain());
  }

  ngOnDestroy(): void {
    this.waiting?.unsubscribe();
  }

  /** Releases the order if `isWantedNow`. `since` is the platform's time when the guest sent it. */
  releaseIfWantedNow(order: Order, since = platformNow()): void {
    if (isWantedNow(order)) this.releaseQuietly(order, since);
  }

  /**
   * Releases orders that the platform still holds, for example after a lost response. Compares the member's list with
   * the earlier one, `known`. Ignores orders that wait for the guest, and those that are too old.
   */
  releaseLost(orders: Order[], known?: Order[] | null): void {
    // If the app can't read the platform's time, the device's may be wrong. So an order that a recent list didn't contain
    // also counts as new.
    const before = platformNow() - this.listedAt < HOUR && !isIncomplete(known) ? known : null;
    this.listedAt = platformNow();
    const isNew = (order: Order) => !!before && !before.some(({ id }) => id === order.id);
    for (const order of orders) {
      const isForNow = order.timemode === 'asap' && isWaitingForRelease(order);
      if (isForNow && (isNew(order) || isOfThisHour(order))) this.releaseQuietly(order);
    }
  }

  /** Releases the order. Throws after three failed attempts, but usually retries later. */
  release(order: Order, mode?: HandoffMode | null, customFieldValues?: unknown[] | null): Promise<Order> {
    return this.releaseSince(platformNow(), order, () => this.ordering.submitManulFire(order, mode, customFieldValues));
  }

  /** Releases an order without reporting failures to the caller. */
  private releaseQuietly(order: Order, since = platformNow()): void {
    const known = this.pending.get(order.id);
    if (known && isTooLate(known)) return;
    this.releaseSince(since, order, () => this.ordering.submitManulFire(order)).catch(() => undefined);
  }

  private releaseSince(moment: number, { id }: Order, send: () => Promise<Order>): Promise<Order> {
    const known = this.pending.get(id);
    if (known?.attempt) return known.attempt;
    const since = known && !isTooLate(known) ? known.since : moment;
    const release = { since, send };
    this.pending.set(id, release);
    this.unbegun.set(id, since);
    return this.begin(id, release);
  }

  private begin(id: string, release: PendingRelease): Promise<Order> {
    return (release.attempt ??= this.attempt(id, release));
  }

  private async attempt(id: string, release: PendingRelease): Promise<Order> {
    try {
      const order = await sendWithRetries(release);
      // Replace `send`, because the old function would keep the order's restaurant and menu in memory.
      release.send = () => Promise.resolve(order);
      this.unbegun.set(id);
      this.mark(id, undefined);
      this.released.next(order);
      return order;
    } catch (failure) {
      release.attempt = undefined;
      // If the platform doesn't know the order, a retry can't succeed.
      const isUnknown = failure instanceof HttpErrorResponse && failure.status === 404;
      if (isUnknown || isTooLate(release)) this.giveUp(id, release);
      else this.mark(id, 'tried');
      this.waiting ??= this.retries.subscribe(() => this.tryAgain());
      throw failure;
    }
  }

  private tryAgain(): void {
    const open = [...this.pending].filter(([, { attempt }]) => !attempt);
    for (const [id, release] of open) {
      if (isTooLate(release)) this.giveUp(id, release);
      else this.begin(id, release).catch(() => undefined);
    }
    if (open.some(([, release]) => !isTooLate(release))) return;
    this.waiting?.unsubscribe();
    this.waiting = undefined;
  }

  private giveUp(id: string, release: PendingRelease): void {
    this.mark(id, 'given up');
    // The app has already given the order up, maybe in an earlier run.
    if (!release.since) return;
    release.since = 0;
    this.unbegun.set(id, 0);
    this.givenUp.next(id);
  }

  private mark(id: string, missed?: Missed): void {
    this.missed.update((all) => ({ ...all, [id]: missed }));
  }
}

/** Whether the platform holds an order of this basket until the app or the guest starts it. */
export function isHeld(basket: Basket): boolean {
  return basket.inManualFireMode() || (basket.inASAPMode() && basket.isPickup());
}

/** Only in the phone app, leaves deliveries and dine-in to the platform, which starts these orders by itself. */
function isWantedNow(order: Order): boolean {
  return order.inASAPMode() && (!CoreEnvironment.isMobileApp || order.isPickup() || order.isDriveThru());
}

/** Whether the guest may still wait for the order. */
function isOfThisHour({ timeplaced }: Order): boolean {
  return !!zonedTime(timeplaced)?.add(1, 'hour').isAfter(platformNow());
}

function isTooLate({ since }: Pick<PendingRelease, 'since'>): boolean {
  return platformNow() - since >= HOUR;
}

/** Retries are safe, because the kitchen starts an order once. A phone may be inactive for hours between attempts. */
async function sendWithRetries(release: PendingRelease): Promise<Order> {
  for (let attempt = 1; ; attempt++) {
    if (isTooLate(release)) throw new Error('The guest does not wait for this order any more');
    try {
      const answer = await within(LONGEST_TRY, release.send());
      // Also accept the refusal of a settled order, such as a cancelled one.
      if (answer.success !== false || isStartedOrOver(answer)) return answer;
      throw new Error('The kitchen has not begun');
    } catch (failure) {
      if (attempt === TRIES) throw failure;
    }
    await pause(PAUSE);
  }
}
