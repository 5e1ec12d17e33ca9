import { Injectable, inject, untracked } from '@angular/core';
import { ReplaySubject } from 'rxjs';
import { dispatcher } from './dispatcher';
import { EventState, EventStateActionType, ReportName } from './event-state';
import { EventStateSelectors } from './event-state-selectors.service';
import { eventTypeOf } from './event-state.reducer';
import {
  AccountCreatedEvent,
  AccountLoginEvent,
  AccountUpdatedEvent,
  AddedToBasketEvent,
  CartViewedEvent,
  CheckoutClickedEvent,
  CheckoutConversionEvent,
  DiscountAddedEvent,
  GenericTrackingEvent,
  LocationSearchedEvent,
  MenuViewedEvent,
  OrderCancelledEvent,
  PageViewedEvent,
  ProductClickedEvent,
  ProductImpressionEvent,
  ProductViewedEvent,
  RemovedFromBasketEvent,
  StartOrderEvent,
  StoreViewedEvent,
} from './event.models';

export interface Report {
  name: ReportName;
  event: unknown;
}

/** How many reports are stored until the analytics services start. */
const MOST_KEPT = 100;

/** Reports events to analytics. `TrackingEventService` passes `reports` on to the services. */
@Injectable({ providedIn: 'root' })
export class EventStateActions extends EventStateActionType {
  /** The latest reports since the app's start, in order. */
  readonly reports = new ReplaySubject<Report>(MOST_KEPT);

  private readonly dispatch = dispatcher();
  private readonly last = inject(EventStateSelectors).now;

  /** Reports an event, unless it is the same record as the last one with this name. */
  report<Name extends ReportName>(name: Name, event: EventState[Name]): void {
    const isNew = event && event !== untracked(this.last)[name];
    this.dispatch(eventTypeOf(name), event);
    if (isNew) this.reports.next({ name, event });
  }

  storeViewed(event: StoreViewedEvent) {
    this.report('storeViewed', event);
  }

  locationSearched(event: LocationSearchedEvent) {
    this.report('locationSearched', event);
  }

  accountUpdated(event: AccountUpdatedEvent) {
    this.report('accountUpdated', event);
  }

  accountLogin(event: AccountLoginEvent) {
    this.report('accountLogin', event);
  }

  accountCreated(event: AccountCreatedEvent) {
    this.report('accountCreated', event);
  }

  addedToBasket(events: AddedToBasketEvent[]) {
    this.report('addedToBasket', events);
  }

  removedFromBasket(events: RemovedFromBasketEvent[]) {
    this.report('removedFromBasket', events);
  }

  productClicked(event: ProductClickedEvent) {
    this.report('productClicked', event);
  }

  productImpression(events: ProductImpressionEvent[]) {
    this.report('productImpressions', events);
  }

  productViewed(event: ProductViewedEvent) {
    this.report('productViewed', event);
  }

  checkoutClicked(event: CheckoutClickedEvent) {
    this.report('checkoutClicked', event);
  }

  checkout(event: CheckoutConversionEvent) {
    this.report('checkout', event);
  }

  confirmation(event: unknown) {
    this.dispatch(EventStateActions.CONFIRMATION, event);
  }

  cancel(event: OrderCancelledEvent) {
    this.report('orderCancelled', event);
  }

  context(list: string | null) {
    this.dispatch(EventStateActions.CONTEXT, list);
  }

  pageViewed(event: PageViewedEvent) {
    this.report('pageViewed', event);
  }

  genericEvent(event: GenericTrackingEvent) {
    this.report('genericTrackingEvent', event);
  }

  cartViewed(event: CartViewedEvent) {
    this.report('cartViewed', event);
  }

  menuViewed(event: MenuViewedEvent) {
    this.report('menuViewed', event);
  }

  discountAdded(event: DiscountAddedEvent) {
    this.report('discountAdded', event);
  }

  startOrder(event: StartOrderEvent) {
    this.report('startOrder', event);
  }

  setRWGToken(token: string | null) {
    this.dispatch(EventStateActions.RWG_TOKEN, token);
  }
}
