import { InjectionToken } from '@angular/core';
import { ScreenLoader } from './screen-loader';

/** The dialogs in which the core asks something. A brand draws each in its own way; without it the core's plain one shows. */
export interface BrandScreens {
  alert?: ScreenLoader;
  /** How and when the food shall be handed over. */
  orderTime?: ScreenLoader;
  /** What the car looks like to which the order is brought. */
  car?: ScreenLoader;
  /** Whether to go on although something is not to be had at the wanted time. */
  availability?: ScreenLoader;
  /** The options of an option. */
  sides?: ScreenLoader;
  /** The code that somebody was sent who has forgotten her password, and a new one. */
  newPassword?: ScreenLoader;
}

export const BRAND_SCREENS = new InjectionToken<BrandScreens>('BRAND_SCREENS', {
  providedIn: 'root',
  factory: () => ({}),
});
