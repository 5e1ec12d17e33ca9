import { InjectionToken } from '@angular/core';
import { ScreenLoader } from './screen-loader';

/** Dialogs of the core that a brand can replace. Otherwise the core's plain dialog is shown. */
export interface BrandScreens {
  alert?: ScreenLoader;
  /** Asks for hand-off mode and time. */
  orderTime?: ScreenLoader;
  /** Asks for the details of the guest's car. */
  car?: ScreenLoader;
  /** Asks whether to continue if the order would change. */
  availability?: ScreenLoader;
  /** Shows the options of a group, or those inside an option. */
  sides?: ScreenLoader;
  /** Asks for a new password and the code that was sent to the member. */
  newPassword?: ScreenLoader;
}

export const BRAND_SCREENS = new InjectionToken<BrandScreens>('BRAND_SCREENS', {
  providedIn: 'root',
  factory: () => ({}),
});
