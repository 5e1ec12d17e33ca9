import { Type, reflectComponentType } from '@angular/core';

export type ScreenLoader = () => Promise<Type<unknown>>;

/**
 * The screen that a loader has brought. After a lost connection a second try brings the whole file in its place, in which the
 * screen is the one component.
 */
export function screenIn(found: Type<unknown> | Record<string, unknown>): Type<unknown> {
  if (typeof found === 'function') return found;
  const isScreen = (entry: unknown): entry is Type<unknown> =>
    typeof entry === 'function' && !!reflectComponentType(entry as Type<unknown>);
  const screen = Object.values(found).find(isScreen);
  if (!screen) throw new Error('The file has no component.');
  return screen;
}
