import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { Observable, of } from 'rxjs';
import { EventState } from './event-state';
import { RootState } from './root.reducers';

/** A stream for each kind of event. Emits the last event, then each new one. */
@Injectable({ providedIn: 'root' })
export class EventStateSelectors {
  private readonly store = inject<Store<RootState>>(Store);

  readonly now = this.store.selectSignal((root) => root.eventState);

  readonly addedToBasket = this.slot('addedToBasket');
  readonly removedFromBasket = this.slot('removedFromBasket');
  readonly productClicked = this.slot('productClicked');
  readonly productViewed = this.slot('productViewed');
  readonly productImpressions = this.slot('productImpressions');
  readonly checkoutClicked = this.slot('checkoutClicked');
  readonly checkout = this.slot('checkout');
  readonly orderCancelled = this.slot('orderCancelled');
  readonly context = this.slot('context');
  readonly pageViewed = this.slot('pageViewed');
  readonly accountCreated = this.slot('accountCreated');
  readonly accountLogin = this.slot('accountLogin');
  readonly accountUpdated = this.slot('accountUpdated');
  readonly locationSearched = this.slot('locationSearched');
  readonly storeViewed = this.slot('storeViewed');
  /** Always `undefined`, because `checkout` reports the order. */
  readonly confirmation: Observable<unknown> = of(undefined);
  readonly genericTrackingEvent = this.slot('genericTrackingEvent');
  readonly cartViewed = this.slot('cartViewed');
  readonly menuViewed = this.slot('menuViewed');
  readonly discountAdded = this.slot('discountAdded');
  readonly startOrder = this.slot('startOrder');
  readonly rwgToken = this.slot('rwgToken');

  private slot<Key extends keyof EventState>(key: Key): Observable<EventState[Key]> {
    return this.store.select((root) => root.eventState[key]);
  }
}
