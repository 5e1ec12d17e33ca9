import { Type, reflectComponentType } from '@angular/core';

export type ScreenLoader = () => Promise<Type<unknown>>;

/**
 * Returns the component that a loader has found. The second attempt after a lost connection returns a whole file, which
 * has only one component.
 */
export function screenIn(found: Type<unknown> | Record<string, unknown>): Type<unknown> {
  if (typeof found === 'function') return found;
  const isScreen = (entry: unknown): entry is Type<unknown> =>
    typeof entry === 'function' && !!reflectComponentType(entry as Type<unknown>);
  const screen = Object.values(found).find(isScreen);
  if (!screen) throw new Error('The file has no component.');
  return screen;
}
