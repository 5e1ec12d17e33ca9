/*
 * Types a function that loads a component class on demand, such as a dynamic import.
 */
import { Type } from '@angular/core';

export type ScreenLoader = () => Promise<Type<unknown>>;
