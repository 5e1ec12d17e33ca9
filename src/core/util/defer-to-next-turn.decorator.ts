/** Lets what is already under way finish first: the method runs on a later turn and its result is dropped. */
export function deferToNextTurn() {
  return (_target: object, _name: string, descriptor: PropertyDescriptor): void => {
    const body = descriptor.value;
    descriptor.value = function (this: unknown, ...args: unknown[]) {
      setTimeout(() => body.apply(this, args));
    };
  };
}
