import { noAnswer, SECOND, within } from '../util/within';

/** How long a turn may wait for the platform, all its requests together. */
const LONGEST_TURN = 30 * SECOND;

/** What sends the requests of a turn. */
const CLIENTS: unknown[] = ['oloOrderingService', 'gorvelLocationService'];

/** Changes that must not overlap: each begins when all earlier ones have ended, well or not. */
export class Turns {
  private last: Promise<unknown> = Promise.resolve();

  take<T>(change: () => Promise<T>): Promise<T> {
    const result = this.last.then(change);
    this.last = result.catch(() => undefined);
    return result;
  }
}

interface TakesTurns {
  turns: Turns;
  hasTurn: boolean;
}

type Operation<Args extends unknown[], Result> = (...args: Args) => Promise<Result>;

/**
 * Makes an operation of the facade wait for its turn. What it calls on `this` belongs to the same turn and runs at once, or
 * it would wait for itself: `this` is then a view of the facade that has the turn. What nobody waits for must be started on
 * the facade's `outside`.
 *
 * The others wait as well, so a turn is short: when its time is over, whatever it still asks the platform for fails as after a
 * lost connection, and the operation ends in its usual way.
 */
export function inTurn<Args extends unknown[], Result>(
  _target: object,
  _name: string,
  descriptor: TypedPropertyDescriptor<Operation<Args, Result>>,
): void {
  const operation = descriptor.value!;
  descriptor.value = function (this: unknown, ...args: Args) {
    const facade = this as TakesTurns;
    if (facade.hasTurn) return operation.apply(facade, args);
    return facade.turns.take(() => operation.apply(viewWithTurn(facade), args));
  };
}

function viewWithTurn(facade: TakesTurns): TakesTurns {
  const inTime = timeLimit();
  return new Proxy(facade, {
    get: (target, key, receiver) => {
      if (key === 'hasTurn') return true;
      const part: unknown = Reflect.get(target, key, receiver);
      return CLIENTS.includes(key) ? eachCall(part as object, inTime) : part;
    },
  });
}

type Limit = (call: () => unknown) => unknown;

/** Gives all promises of a turn together their time. When it is over nothing more is asked. */
function timeLimit(): Limit {
  let left = LONGEST_TURN;
  return (call) => {
    if (left <= 0) throw noAnswer();
    const began = Date.now();
    const answer = call();
    return isPromise(answer) ? within(left, answer).finally(() => (left -= Date.now() - began)) : answer;
  };
}

/** The same client, whose operations run by way of `limit`. */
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
