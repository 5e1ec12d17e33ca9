import { BrandScreens } from '../core/shell/brand-screens';

/** The brand's dialogs, which the core opens. */
export const BrandDialogs: BrandScreens = {
  alert: () => import('./shared/custom-alert.component').then((file) => file.CustomAlertComponent),
  orderTime: () => import('./shared/custom-mode-selection.component').then((file) => file.CustomModeSelectionComponent),
  car: () => import('./order/bag/custom-curbside-info.component').then((file) => file.CustomCurbsideInfoComponent),
  availability: () =>
    import('./location/menu/custom-item-availability-confirmation.component').then(
      (file) => file.CustomItemAvailabilityConfirmationComponent,
    ),
  sides: () =>
    import('./location/product/custom-additional-sides.component').then((file) => file.CustomAdditionalSidesComponent),
  newPassword: () =>
    import('./account/custom-forgot-password-confirmation.component').then(
      (file) => file.CustomForgotPasswordConfirmationComponent,
    ),
};
