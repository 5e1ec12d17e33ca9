import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, NgZone, OnDestroy, inject, signal } from '@angular/core';
import { Subject, Subscription, filter, interval, merge } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { HandoffMode } from '../models/basket-mode';
import { isHeld, isSettled } from '../models/order-status';
import { Order } from '../models/order.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { NetworkWatch } from '../native/network-watch.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { keepText } from '../util/browser-storage';
import { nowAt, zonedTime } from '../util/date';
import { pause } from '../util/pause';
import { SECOND, within } from '../util/within';

/** Where the device remembers the orders that no kitchen has begun yet: the moment of each, by its id. */
const UNBEGUN_ORDERS = 'unbegun-orders';

const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;

const TRIES = 3;
const PAUSE = 2 * SECOND;
/** A request that hangs must not keep the next one from being sent. */
const LONGEST_TRY = 20 * SECOND;

/** The kitchen can't be told yet, or never was and nobody tries it any longer. */
type Missed = 'tried' | 'given up';

interface PendingRelease {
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
  /** By their ids, the orders of which the kitchen doesn't know although it was tried. */
  readonly missed = signal<Readonly<Record<string, Missed | undefined>>>({});

  private readonly ordering = inject(OloOrderingService);
  private readonly zone = inject(NgZone);
  private readonly chances = merge(
    interval(MINUTE),
    inject(AppLifecycle).resume,
    inject(NetworkWatch).connected.pipe(filter(Boolean)),
  );
  private waiting?: Subscription;
  private readonly pending = new Map<string, PendingRelease>();
  private listedAt = -Infinity;

  constructor() {
    for (const [id, since] of Object.entries(remembered())) {
      this.pending.set(id, { since, send: () => this.ordering.submitManulFire(id) });
    }
    // A request may need the facade, which is just being made.
    if (this.pending.size) queueMicrotask(() => this.tryAgain());
  }

  ngOnDestroy(): void {
    this.waiting?.unsubscribe();
  }

  /** For an order just placed: has the kitchen begin if it is wanted now. */
  take(order: Order): void {
    if (isWantedNow(order)) this.releaseQuietly(order);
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
    const known = this.pending.get(order.id);
    if (known?.attempt) return known.attempt;
    const since = known && !isTooLate(known) ? known.since : Date.now();
    const release = { since, send: () => this.ordering.submitManulFire(order, mode, customFieldValues) };
    this.pending.set(order.id, release);
    remember(order.id, since);
    return this.begin(order.id, release);
  }

  /** For an order of which nobody here waits for the outcome. */
  private releaseQuietly(order: Order): void {
    const known = this.pending.get(order.id);
    if (!known || !isTooLate(known)) this.release(order).catch(() => undefined);
  }

  private begin(id: string, release: PendingRelease): Promise<Order> {
    return (release.attempt ??= this.attempt(id, release));
  }

  private async attempt(id: string, release: PendingRelease): Promise<Order> {
    try {
      const order = await sendWithRetries(release.send);
      remember(id, undefined);
      this.mark(id, undefined);
      this.released.next(order);
      return order;
    } catch (failure) {
      release.attempt = undefined;
      // The platform doesn't know the order: then no kitchen will, and nobody tries it again.
      if (failure instanceof HttpErrorResponse && failure.status === 404) {
        release.since = 0;
        remember(id, release.since);
      }
      this.mark(id, isTooLate(release) ? 'given up' : 'tried');
      this.waiting ??= this.zone.runOutsideAngular(() =>
        this.chances.subscribe(() => this.zone.run(() => this.tryAgain())),
      );
      throw failure;
    }
  }

  private tryAgain(): void {
    const open = [...this.pending].filter(([, { attempt }]) => !attempt);
    for (const [id, release] of open) {
      if (isTooLate(release)) this.mark(id, 'given up');
      else this.begin(id, release).catch(() => undefined);
    }
    if (open.some(([, release]) => !isTooLate(release))) return;
    this.waiting?.unsubscribe();
    this.waiting = undefined;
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
export function isOfThisHour({ timeplaced }: Order): boolean {
  return !!zonedTime(timeplaced)?.add(1, 'hour').isAfter(nowAt());
}

function isTooLate({ since }: Pick<PendingRelease, 'since'>): boolean {
  return Date.now() - since >= HOUR;
}

/** It is safe to ask again: the kitchen begins once. */
async function sendWithRetries(send: () => Promise<Order>): Promise<Order> {
  for (let attempt = 1; ; attempt++) {
    try {
      const answer = await within(LONGEST_TRY, send());
      // A refusal is an answer, too, when there is nothing to begin with any more.
      if (answer.success !== false || isSettled(answer)) return answer;
      throw new Error('The kitchen has not begun');
    } catch (failure) {
      if (attempt === TRIES) throw failure;
    }
    await pause(PAUSE);
  }
}

function remembered(): Record<string, number> {
  try {
    return (JSON.parse(localStorage.getItem(UNBEGUN_ORDERS) ?? '{}') ?? {}) as Record<string, number>;
  } catch {
    return {};
  }
}

/** Read afresh each time, for other tabs write there too. A new order takes the place of those that were given up. */
function remember(id: string, since?: number): void {
  const others = Object.entries(remembered()).filter(([, moment]) => !since || !isTooLate({ since: moment }));
  keepText(localStorage, UNBEGUN_ORDERS, JSON.stringify({ ...Object.fromEntries(others), [id]: since }));
}
