import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, NgZone, OnDestroy, inject, signal } from '@angular/core';
import { Subject, Subscription } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { HandoffMode } from '../models/basket-mode';
import { isHeld, isSettled } from '../models/order-status';
import { Order } from '../models/order.model';
import { retryEvents } from '../native/retry-events';
import { CoreEnvironment } from '../settings/core-environment';
import { nowAt, zonedTime } from '../util/date';
import { KeptMoments } from '../util/kept-moments';
import { pause } from '../util/pause';
import { HOUR, SECOND, within } from '../util/within';

const TRIES = 3;
const PAUSE = 2 * SECOND;
/** A request that hangs must not keep the next one from being sent. */
const LONGEST_TRY = 20 * SECOND;

/** The kitchen can't be told yet, or never was and nobody tries it any longer. */
type Missed = 'tried' | 'given up';

interface PendingRelease {
  /** When the order was placed; 0 once the app has given it up. */
  since: number;
  send: () => Promise<Order>;
  /** Stays when it has succeeded, so that nobody begins anew. */
  attempt?: Promise<Order>;
}

/**
 * Sees to it that the kitchen begins with what was ordered for now. The platform holds such an order until it gets word, and only
 * this service gives it. It goes on until the platform has an answer or an hour has passed, over log-outs and restarts: so it
 * remembers the orders by itself, outside of the app's state, which a log-out empties.
 */
@Injectable({ providedIn: 'root' })
export class OrderRelease implements OnDestroy {
  /** Each order that has its answer, as it stands now: begun, or cancelled meanwhile. */
  readonly released = new Subject<Order>();
  /** The id of each order that the app gives up, because the guest doesn't wait for it any more. */
  readonly givenUp = new Subject<string>();
  /** By their ids, the orders of which the kitchen doesn't know although it was tried. */
  readonly missed = signal<Readonly<Record<string, Missed | undefined>>>({});

  private readonly ordering = inject(OloOrderingService);
  private readonly zone = inject(NgZone);
  private readonly retries = retryEvents();
  private readonly unbegun = new KeptMoments('unbegun-orders');
  private waiting?: Subscription;
  private readonly pending = new Map<string, PendingRelease>();
  private listedAt = -Infinity;

  constructor() {
    for (const [id, since] of Object.entries(this.unbegun.all())) {
      this.pending.set(id, { since, send: () => this.ordering.submitManulFire(id) });
    }
    // A request may need the facade, which is just being made.
    if (this.pending.size) queueMicrotask(() => this.tryAgain());
  }

  ngOnDestroy(): void {
    this.waiting?.unsubscribe();
  }

  /** For an order that was placed at the moment `since`: has the kitchen begin if it is wanted now. */
  take(order: Order, since = Date.now()): void {
    if (isWantedNow(order)) this.releaseQuietly(order, since);
  }

  /**
   * A member's list, and what was known of it before, may show an order whose answer was lost. One that waits for its guest's own
   * word is left alone, and so is one for which nobody waits any longer.
   */
  findLost(orders: Order[], known?: Order[] | null): void {
    // Her clock may be wrong. Then the list tells what is new, if it was read not long ago.
    const before = Date.now() - this.listedAt < HOUR ? known : null;
    this.listedAt = Date.now();
    const isNew = (order: Order) => !!before && !before.some(({ id }) => id === order.id);
    for (const order of orders) {
      const isForNow = order.timemode === 'asap' && isHeld(order);
      if (isForNow && (isNew(order) || isOfThisHour(order))) this.releaseQuietly(order);
    }
  }

  /** Has the kitchen begin. Fails after three tries, and goes on by itself. */
  release(order: Order, mode?: HandoffMode | null, customFieldValues?: unknown[] | null): Promise<Order> {
    return this.releaseSince(Date.now(), order, () => this.ordering.submitManulFire(order, mode, customFieldValues));
  }

  /** For an order of which nobody here waits for the outcome. */
  private releaseQuietly(order: Order, since = Date.now()): void {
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
      // Otherwise the function would keep the whole order in memory, with its restaurant and menu.
      release.send = () => Promise.resolve(order);
      this.unbegun.set(id);
      this.mark(id, undefined);
      this.released.next(order);
      return order;
    } catch (failure) {
      release.attempt = undefined;
      // The platform doesn't know the order: then no kitchen will, and nobody tries it again.
      const isUnknown = failure instanceof HttpErrorResponse && failure.status === 404;
      if (isUnknown || isTooLate(release)) this.giveUp(id, release);
      else this.mark(id, 'tried');
      this.waiting ??= this.zone.runOutsideAngular(() =>
        this.retries.subscribe(() => this.zone.run(() => this.tryAgain())),
      );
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
    // An earlier run has given it up already.
    if (!release.since) return;
    release.since = 0;
    this.unbegun.set(id, 0);
    this.givenUp.next(id);
  }

  private mark(id: string, missed?: Missed): void {
    this.missed.update((all) => ({ ...all, [id]: missed }));
  }
}

/** From the phone app the platform begins by itself with what is brought to the guest. */
function isWantedNow(order: Order): boolean {
  return order.inASAPMode() && (!CoreEnvironment.isMobileApp || order.isPickup() || order.isDriveThru());
}

/** Whether its guest may still wait for it. */
function isOfThisHour({ timeplaced }: Order): boolean {
  return !!zonedTime(timeplaced)?.add(1, 'hour').isAfter(nowAt());
}

function isTooLate({ since }: Pick<PendingRelease, 'since'>): boolean {
  return Date.now() - since >= HOUR;
}

/** It is safe to ask again: the kitchen begins once. A phone may have slept for hours between two attempts. */
async function sendWithRetries(release: PendingRelease): Promise<Order> {
  for (let attempt = 1; ; attempt++) {
    if (isTooLate(release)) throw new Error('The guest does not wait for this order any more');
    try {
      const answer = await within(LONGEST_TRY, release.send());
      // A refusal is an answer, too, when there is nothing to begin with any more.
      if (answer.success !== false || isSettled(answer)) return answer;
      throw new Error('The kitchen has not begun');
    } catch (failure) {
      if (attempt === TRIES) throw failure;
    }
    await pause(PAUSE);
  }
}
