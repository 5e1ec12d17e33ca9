import { NgZone, computed, signal } from '@angular/core';
import { BehaviorSubject, Subject, firstValueFrom, takeUntil, timer } from 'rxjs';
import { AppState } from '../state/app-state';
import { Logger } from '../util/logger.service';
import { isRefusal } from '../util/ordering-failure';
import { MINUTE, noAnswer, SECOND, within } from '../util/within';

/** Time limit for all requests of a queued operation together. */
const TIME_LIMIT = 30 * SECOND;
/** How long a sign-in waits for operations on the basket. */
export const LONGEST_WAIT = 3 * SECOND;

/** The clients whose requests are limited. */
const CLIENTS: unknown[] = ['oloOrderingService', 'gorvelLocationService'];

/** A queue of operations that must not overlap. Each starts after all earlier ones have succeeded or failed. */
export class ChangeQueue {
  private last: Promise<unknown> = Promise.resolve();
  private readonly count = signal(0);
  /** Runs the sign-in that has waited for `LONGEST_WAIT`. */
  private readonly lateSignIn = new BehaviorSubject<(() => Promise<unknown>) | null>(null);
  /** Whether an operation is queued or under way. */
  readonly isBusy = computed(() => this.count() > 0);

  add<T>(change: () => Promise<T>): Promise<T> {
    this.count.update((count) => count + 1);
    const result = this.last.then(change);
    const end = () => this.count.update((count) => count - 1);
    this.last = result.then(end, end);
    return result;
  }

  /**
   * Adds a sign-in. If earlier operations take longer than `LONGEST_WAIT`, it runs while the current one waits for a
   * response.
   */
  addSignIn<T>(signIn: () => Promise<T>): Promise<T> {
    const starts = new Subject<void>();
    const result = firstValueFrom(starts).then(signIn);
    const run = () => {
      this.lateSignIn.next(null);
      starts.next();
      return result;
    };
    timer(LONGEST_WAIT)
      .pipe(takeUntil(starts))
      .subscribe(() => this.lateSignIn.next(run));
    this.add(run).catch(() => undefined);
    return result;
  }

  /**
   * Returns the response to a request of the current operation, and runs a late sign-in meanwhile. If the sign-in has no
   * response, the request counts as lost, too, because the basket may belong to the member now.
   */
  async waitFor<T>(answer: Promise<T>): Promise<T> {
    let signIn: Promise<unknown> | undefined;
    const late = this.lateSignIn.subscribe((run) => {
      signIn = run?.() ?? signIn;
    });
    try {
      return await answer;
    } finally {
      late.unsubscribe();
      await signIn?.catch((failure) => (isRefusal(failure) ? undefined : Promise.reject(noAnswer())));
    }
  }
}

interface HasQueue {
  queue: ChangeQueue;
  isQueued: boolean;
  state: AppState;
  loggerService: Logger;
  zone: NgZone;
}

type Operation<Args extends unknown[], Result> = (...args: Args) => Promise<Result>;
type Add = <T>(facade: HasQueue, run: () => Promise<T>) => Promise<T>;

/**
 * Queues an operation of the facade. What the operation calls on `this` runs immediately, otherwise it would wait for
 * itself. So `this` is then a view of the facade that skips the queue. Start work that isn't awaited with
 * `inBackground`. Don't wait for a service that calls queued operations, because they wait for this one.
 *
 * Because other operations wait, the time is limited. After that, further requests fail like a lost connection, and the
 * operation ends as usual.
 */
export const queued = decorator(({ queue }, run) => queue.add(run));

/**
 * Like `queued`, but waits at most `LONGEST_WAIT` for earlier operations. If another member is signed in, waits for all,
 * because they may still store that member's basket.
 */
export const queuedSignIn = decorator(({ queue, state }, run) =>
  state.authentication ? queue.add(run) : queue.addSignIn(run),
);

function decorator(add: Add) {
  return <Args extends unknown[], Result>(
    _target: object,
    name: string,
    method: { value?: Operation<Args, Result> },
  ): void => {
    const operation = method.value!;
    method.value = function (this: unknown, ...args: Args) {
      const facade = this as HasQueue;
      if (facade.isQueued) return operation.apply(facade, args);
      return add(facade, () => logIfSlow(facade, name, () => operation.apply(viewInQueue(facade), args)));
    };
  };
}

/** Runs an operation. After a minute, logs its name, because an operation that waits for itself never ends. */
async function logIfSlow<T>({ loggerService, zone }: HasQueue, name: string, run: () => Promise<T>): Promise<T> {
  const log = () => loggerService.error(`${name}() has blocked the bag for a minute`);
  // Inside the zone, `ApplicationRef.isStable` would wait for the timer.
  const timer = zone.runOutsideAngular(() => setTimeout(log, MINUTE));
  try {
    return await run();
  } finally {
    clearTimeout(timer);
  }
}

function viewInQueue(facade: HasQueue): HasQueue {
  const inTime = timeLimit(facade.queue);
  return new Proxy(facade, {
    get: (target, key, receiver) => {
      if (key === 'isQueued') return true;
      const part: unknown = Reflect.get(target, key, receiver);
      return CLIENTS.includes(key) ? eachCall(part as object, inTime) : part;
    },
  });
}

type Limit = (call: () => unknown) => unknown;

/** Limits the time of all requests of an operation together. After that, no more requests are sent. */
function timeLimit(queue: ChangeQueue): Limit {
  let left = TIME_LIMIT;
  return (call) => {
    if (left <= 0) throw noAnswer();
    const began = Date.now();
    const answer = call();
    if (!isPromise(answer)) return answer;
    return queue.waitFor(within(left, answer).finally(() => (left -= Date.now() - began)));
  };
}

/** Returns the client with `limit` around each operation. */
function eachCall<Client extends object>(client: Client, limit: Limit): Client {
  return new Proxy(client, {
    get: (target, name) => {
      const part: unknown = Reflect.get(target, name);
      return typeof part === 'function' ? (...args: unknown[]) => limit(() => part.apply(target, args)) : part;
    },
  });
}

function isPromise(value: unknown): value is Promise<unknown> {
  return typeof (value as Promise<unknown> | null)?.then === 'function';
}
