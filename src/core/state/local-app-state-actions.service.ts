/*
 * Every method that calls `dispatch` sends one action, whose payload the reducer stores in one
 * field of the slice. The visited pages, the basket and the retry count bypass the store: they are
 * plain fields of this root service, so selectors don't emit when they change, and a reload loses
 * them.
 */
import { Injectable } from '@angular/core';
import { Basket } from '../models/basket.model';
import { FederationProvider } from '../models/federation-provider';
import { AddMethod } from './add-method';
import { dispatcher } from './dispatcher';
import { LocalAppStateActionType } from './local-app-state';

/** Changes `LocalAppState`, and keeps three other values in memory. */
@Injectable({ providedIn: 'root' })
export class LocalAppStateActions extends LocalAppStateActionType {
  private readonly dispatch = dispatcher();
  private readonly visitedPageArray: unknown[] = [];
  private basket: Basket | null = null;
  private locationPermissionsModalRetryCount = 0;

  setMobileMenuOpen(open: boolean) {
    this.dispatch(LocalAppStateActions.SET_NAV_FLYOUT_OPEN, open);
  }

  setQualifyingZips(zipCodes: string[] | null) {
    this.dispatch(LocalAppStateActions.QUALIFYING_LOYALTY_ZIPCODES, zipCodes);
  }

  setSigningUpWithSSO(signingUp: boolean) {
    this.dispatch(LocalAppStateActions.SET_SIGNING_UP_WITH_SSO, signingUp);
  }

  setSigningInWithSSO(signingIn: boolean) {
    this.dispatch(LocalAppStateActions.SET_SIGNING_IN_WITH_SSO, signingIn);
  }

  setFederatedProvider(provider: FederationProvider | null) {
    this.dispatch(LocalAppStateActions.SET_FEDERATED_PROVIDER, provider);
  }

  setNavBarState(shown: boolean) {
    this.dispatch(LocalAppStateActions.SET_NAV_BAR_STATE, shown);
  }

  setOrderMethodType(method: AddMethod | null) {
    // The text of this type is "SET_METHOD_TYPE", shorter than the name of its constant.
    this.dispatch(LocalAppStateActions.SET_ORDER_METHOD_TYPE, method);
  }

  /**
   * Returns the new number of pages, so 1 after the first. The same page can be listed twice.
   */
  setVisitedPageArray(page: unknown): number {
    return this.visitedPageArray.push(page);
  }

  /**
   * Returns the list itself, not a copy, so callers see later changes.
   */
  getVisitedPageArray(): unknown[] {
    return this.visitedPageArray;
  }

  forgetVisitedPages(): void {
    // Empties the list in place, so a caller that still holds it sees it empty too.
    this.visitedPageArray.length = 0;
  }

  setBasket(basket: Basket | null) {
    this.basket = basket;
  }

  getBasket(): Basket | null {
    return this.basket;
  }

  incrementLocationPermissionModalRetryCount() {
    this.locationPermissionsModalRetryCount++;
  }

  hasLocationPermissionsModalBeenCalled(): boolean {
    return this.locationPermissionsModalRetryCount > 0;
  }
}
