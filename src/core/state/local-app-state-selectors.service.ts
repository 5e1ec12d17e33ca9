/*
 * Reads the local slice from the store, as a signal for an immediate value or as one observable
 * per field. Each observable begins with the current value, `undefined` if unset, and then emits
 * only when its own field changes.
 */
import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { Observable } from 'rxjs';
import { LocalAppState } from './local-app-state';
import { RootState } from './root.reducers';

@Injectable({ providedIn: 'root' })
export class LocalAppStateSelectors {
  private readonly store = inject<Store<RootState>>(Store);

  readonly now = this.store.selectSignal((root) => root.localAppState);

  readonly navFlyoutOpen = this.field('navFlyoutOpen');
  readonly qualifyingLoyaltyZipCodes = this.field('qualifyingLoyaltyZipCodes');
  readonly signingUpWithSSO = this.field('signingUpWithSSO');
  readonly signingInWithSSO = this.field('signingInWithSSO');
  readonly federatedProvider = this.field('federatedProvider');
  readonly navBarState = this.field('navBarState');
  readonly setOrderMethodType = this.field('setOrderMethodType');

  /**
   * The field initializers above call this, so `store` must stay declared before them.
   */
  private field<Key extends keyof LocalAppState>(key: Key): Observable<LocalAppState[Key]> {
    return this.store.select((root) => root.localAppState[key]);
  }
}
