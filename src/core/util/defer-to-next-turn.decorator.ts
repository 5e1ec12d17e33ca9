/** For other brands: runs the method after the current code has finished. Its result is lost. */
export function deferToNextTurn() {
  return (_target: object, _name: string, descriptor: PropertyDescriptor): void => {
    const body = descriptor.value;
    descriptor.value = function (this: unknown, ...args: unknown[]) {
      setTimeout(() => body.apply(this, args));
    };
  };
}
