import { AlertModalConfig } from '../models/alert-modal-config.model';
import { Basket } from '../models/basket.model';
import { PendingAccountConfirmation } from '../models/credential.model';
import { MobileAppSettings, PushTokens } from '../models/device-settings.model';
import { CategoryRedirect, ProductRedirect } from '../models/redirect.model';
import { Restaurant } from '../models/restaurant.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { AppStateActionType as Type } from '../state/app-state';
import { dispatcher } from '../state/dispatcher';
import { Dayjs } from '../util/date';

/** The part of `AppStateActions` that only sets values in the state: alerts, restaurants, order, member, device. */
export abstract class AppStateSettersBase extends Type {
  protected readonly dispatch = dispatcher();

  openAlertModal(config: AlertModalConfig): void {
    this.dispatch(Type.OPEN_ALERT_MODAL, config);
  }

  closeAlertModal(): void {
    this.dispatch(Type.CLOSE_ALERT_MODAL, undefined);
  }

  confirmAlert(): void {
    this.dispatch(Type.CONFIRM_ALERT, undefined);
  }

  discardAlert(): void {
    this.dispatch(Type.DISCARD_ALERT, undefined);
  }

  shownModal(name: string): void {
    this.dispatch(Type.SHOWN_MODAL, name);
  }

  clearSelectedLocation(): void {
    this.dispatch(Type.SET_LOCATION, null);
  }

  toggleLocationDrawer(open: boolean): void {
    this.dispatch(Type.TOGGLE_LOCATION_DRAWER, open);
  }

  setActiveDrawerLocation(restaurant: Restaurant | null): void {
    this.dispatch(Type.ACTIVE_DRAWER_LOCATION, restaurant);
  }

  setMap(map: unknown): void {
    this.dispatch(Type.SET_MAP, map);
  }

  clearProduct(): void {
    this.dispatch(Type.SET_PRODUCT, null);
  }

  setCategoryRedirect(redirect: CategoryRedirect): void {
    this.dispatch(Type.SET_CATEGORY_REDIRECT, redirect);
  }

  clearCategoryRedirect(): void {
    this.dispatch(Type.SET_CATEGORY_REDIRECT, null);
  }

  setProductRedirect(redirect: ProductRedirect): void {
    this.dispatch(Type.SET_PRODUCT_REDIRECT, redirect);
  }

  clearProductRedirect(): void {
    this.dispatch(Type.SET_PRODUCT_REDIRECT, null);
  }

  setBasket(basket: Basket | null): void {
    this.dispatch(Type.SET_BASKET, basket);
  }

  setBasketWasValidated(validated: boolean): void {
    this.dispatch(Type.BASKET_VALIDATED, validated);
  }

  clearNonTransferable(): void {
    this.dispatch(Type.CLEAR_NON_TRANSFERABLE, undefined);
  }

  addGuestAddress(address: UserDeliveryAddress): void {
    this.dispatch(Type.ADD_GUEST_ADDRESS, address);
  }

  viewedConfirmationPage(viewed = true): void {
    this.dispatch(Type.CONFIRMATION_PAGE_VIEWED, viewed);
  }

  setOrderVolumeErrorMoment(moment: Dayjs | null): void {
    this.dispatch(Type.SET_ORDER_VOLUME_ERROR_MOMENT, moment);
  }

  setPendingAccountConfirmation(pending: PendingAccountConfirmation | null): void {
    this.dispatch(Type.PENDING_ACCOUNT_CONFIRMATION, pending);
  }

  /** Stores the encrypted e-mail address of the sign-in. */
  setRiddleInTheDark(riddle: string | null): void {
    this.dispatch(Type.SET_RIDDLE_IN_THE_DARK, riddle);
  }

  setDashboardSeen(): void {
    this.dispatch(Type.SET_DASHBOARD_SEEN, undefined);
  }

  setFavoriteName(name: string | null): void {
    this.dispatch(Type.SET_FAVORITE_NAME, name);
  }

  viewedRewards(purchaseIds: unknown): void {
    this.dispatch(Type.VIEWED_REWARDS, purchaseIds);
  }

  viewedChallengeTab(viewed = true): void {
    this.dispatch(Type.VIEWED_CHALLENGE_TAB, viewed);
  }

  setRedirect(address: string | null): void {
    this.dispatch(Type.SET_REDIRECT, address);
  }

  setCurrent(value: unknown): void {
    this.dispatch(Type.SET_CURRENT, value);
  }

  setPushTokens(tokens: PushTokens): void {
    this.dispatch(Type.PUSH_TOKENS, tokens);
  }

  setKountSessionId(id: string): void {
    this.dispatch(Type.KOUNT_SESSION, id);
  }

  setMobileAppSettings(settings: MobileAppSettings): void {
    this.dispatch(Type.MOBILE_APP_SETTINGS, settings);
  }

  setDeclinedToOpenApp(declined: boolean): void {
    this.dispatch(Type.DECLINED_TO_OPEN_APP, declined);
  }
}
