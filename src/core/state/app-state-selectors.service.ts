import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { Observable } from 'rxjs';
import { AppState } from './app-state';
import { RootState } from './root.reducers';

/** The main slice. Each field is a stream that emits its current value, then each new one. */
@Injectable({ providedIn: 'root' })
export class AppStateSelectors {
  private readonly store = inject<Store<RootState>>(Store);

  /** The whole slice as a signal. */
  readonly now = this.store.selectSignal((root) => root.appState);

  readonly searchLocations = this.field('searchLocations');
  readonly locationDrawerIsOpen = this.field('isOpen');
  readonly activeDrawerLocation = this.field('activeDrawerLocation');
  readonly selectedLocation = this.field('selectedLocation');
  readonly googleMap = this.field('googleMap');
  readonly selectedMenu = this.field('selectedMenu');
  readonly globalMenu = this.field('globalMenu');
  readonly selectedProduct = this.field('selectedProductModifiers');
  readonly kountSessionId = this.field('kountSessionId');
  readonly categoryRedirect = this.field('categoryRedirect');
  readonly productRedirect = this.field('productRedirect');
  readonly basket = this.field('basket');
  readonly refreshed = this.field('refreshed');
  readonly errors = this.field('errors');
  readonly addresses = this.field('addresses');
  readonly billingAccounts = this.field('billingAccounts');
  readonly favoriteLocations = this.field('favoriteLocations');
  readonly favoriteOrders = this.field('favoriteOrders');
  readonly savedProducts = this.field('savedProducts');
  readonly rewards = this.field('rewards');
  readonly loyaltyScheme = this.field('loyaltyScheme');
  readonly authentication = this.field('authentication');
  readonly authenticationOauth = this.field('authenticationOauth');
  readonly authenticationOauthLoyalty = this.field('authenticationOauthLoyalty');
  readonly recent = this.field('recent');
  readonly contactOptions = this.field('contactOptions');
  readonly contactDetails = this.field('contactDetails');
  readonly sessionmUser = this.field('sessionmUser');
  readonly loyaltyPoints = this.field('loyaltyPoints');
  readonly walletRewards = this.field('walletRewards');
  readonly purchasableRewards = this.field('purchasableRewards');
  readonly openAlert = this.field('openAlert');
  readonly alertContent = this.field('alertContent');
  readonly confirmAlert = this.field('confirmAlert');
  readonly homepageBanner = this.field('homepageBanner');
  readonly favoriteName = this.field('favoriteName');
  readonly redirect = this.field('redirect');
  readonly current = this.field('current');
  readonly lastSessionOrder = this.field('lastSessionOrder');
  readonly defaultTip = this.field('defaultTip');
  readonly userTip = this.field('userTip');
  readonly tipIndex = this.field('tipIndex');
  readonly inboxMessages = this.field('inboxMessages');
  readonly mobileAppSettings = this.field('mobileAppSettings');
  readonly declinedToOpenApp = this.field('declinedToOpenApp');
  readonly confirmationPageViewed = this.field('confirmationPageViewed');
  readonly viewedRewards = this.field('viewedRewards');
  readonly viewedChallengeTab = this.field('viewedChallengeTab');
  readonly punchhUser = this.field('punchhUser');
  readonly cognitoUser = this.field('cognitoUser');
  readonly pendingAccountConfirmation = this.field('pendingAccountConfirmation');
  readonly curbsideArrivalOrders = this.field('curbsideArrivalOrders');
  readonly riddleInTheDark = this.field('riddleInTheDark');
  readonly loyaltyChallenges = this.field('loyaltyChallenges');
  readonly orderVolumeErrorMoment = this.field('orderVolumeErrorMoment');
  readonly pushTokens = this.field('pushTokens');

  private field<Key extends keyof AppState>(key: Key): Observable<AppState[Key]> {
    return this.store.select((root) => root.appState[key]);
  }
}
