import { computed, signal } from '@angular/core';
import { noAnswer, SECOND, within } from '../util/within';

/** Time limit for all requests of a queued operation together. */
const TIME_LIMIT = 30 * SECOND;

/** The clients whose requests are limited. */
const CLIENTS: unknown[] = ['oloOrderingService', 'gorvelLocationService'];

/** A queue of operations that must not overlap. Each starts after all earlier ones have succeeded or failed. */
export class ChangeQueue {
  private last: Promise<unknown> = Promise.resolve();
  private readonly count = signal(0);
  /** Whether an operation is queued or under way. */
  readonly isBusy = computed(() => this.count() > 0);

  add<T>(change: () => Promise<T>): Promise<T> {
    this.count.update((count) => count + 1);
    const result = this.last.then(change);
    const end = () => this.count.update((count) => count - 1);
    this.last = result.then(end, end);
    return result;
  }
}

interface HasQueue {
  queue: ChangeQueue;
  isQueued: boolean;
}

type Operation<Args extends unknown[], Result> = (...args: Args) => Promise<Result>;

/**
 * Queues an operation of the facade. What the operation calls on `this` runs immediately, otherwise it would wait for
 * itself. So `this` is then a view of the facade that skips the queue. Start work that isn't awaited with
 * `inBackground`.
 *
 * Because other operations wait, the time is limited. After that, further requests fail like a lost connection, and the
 * operation ends as usual.
 */
export function queued<Args extends unknown[], Result>(
  _target: object,
  _name: string,
  descriptor: TypedPropertyDescriptor<Operation<Args, Result>>,
): void {
  const operation = descriptor.value!;
  descriptor.value = function (this: unknown, ...args: Args) {
    const facade = this as HasQueue;
    if (facade.isQueued) return operation.apply(facade, args);
    return facade.queue.add(() => operation.apply(viewInQueue(facade), args));
  };
}

function viewInQueue(facade: HasQueue): HasQueue {
  const inTime = timeLimit();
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
function timeLimit(): Limit {
  let left = TIME_LIMIT;
  return (call) => {
    if (left <= 0) throw noAnswer();
    const began = Date.now();
    const answer = call();
    return isPromise(answer) ? within(left, answer).finally(() => (left -= Date.now() - began)) : answer;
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
