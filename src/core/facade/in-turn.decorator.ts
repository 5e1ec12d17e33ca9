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
    const view = new Proxy(facade, {
      get: (target, key, receiver) => key === 'hasTurn' || Reflect.get(target, key, receiver),
    });
    return facade.turns.take(() => operation.apply(view, args));
  };
}
