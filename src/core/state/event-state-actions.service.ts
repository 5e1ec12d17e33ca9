import { Injectable } from '@angular/core';
import { dispatcher } from './dispatcher';
import { EventStateActionType } from './event-state';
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

/** Reports what happened. Who hears of it, and in which form, is not the reporter's business. */
@Injectable({ providedIn: 'root' })
export class EventStateActions extends EventStateActionType {
  private readonly dispatch = dispatcher();

  storeViewed(event: StoreViewedEvent) {
    this.dispatch(EventStateActions.STORE_VIEWED, event);
  }

  locationSearched(event: LocationSearchedEvent) {
    this.dispatch(EventStateActions.LOCATION_SEARCHED, event);
  }

  accountUpdated(event: AccountUpdatedEvent) {
    this.dispatch(EventStateActions.ACCOUNT_UPDATED, event);
  }

  accountLogin(event: AccountLoginEvent) {
    this.dispatch(EventStateActions.ACCOUNT_LOGIN, event);
  }

  accountCreated(event: AccountCreatedEvent) {
    this.dispatch(EventStateActions.ACCOUNT_CREATED, event);
  }

  addedToBasket(events: AddedToBasketEvent[]) {
    this.dispatch(EventStateActions.ADD_TO_BASKET, events);
  }

  removedFromBasket(events: RemovedFromBasketEvent[]) {
    this.dispatch(EventStateActions.REMOVE_FROM_BASKET, events);
  }

  productClicked(event: ProductClickedEvent) {
    this.dispatch(EventStateActions.PRODUCT_CLICKED, event);
  }

  productImpression(events: ProductImpressionEvent[]) {
    this.dispatch(EventStateActions.PRODUCT_IMPRESSION, events);
  }

  productViewed(event: ProductViewedEvent) {
    this.dispatch(EventStateActions.PRODUCT_VIEWED, event);
  }

  checkoutClicked(event: CheckoutClickedEvent) {
    this.dispatch(EventStateActions.CHECKOUT_CLICKED, event);
  }

  checkout(event: CheckoutConversionEvent) {
    this.dispatch(EventStateActions.CHECKOUT, event);
  }

  confirmation(event: unknown) {
    this.dispatch(EventStateActions.CONFIRMATION, event);
  }

  cancel(event: OrderCancelledEvent) {
    this.dispatch(EventStateActions.CANCEL, event);
  }

  context(list: string | null) {
    this.dispatch(EventStateActions.CONTEXT, list);
  }

  pageViewed(event: PageViewedEvent) {
    this.dispatch(EventStateActions.PAGE_VIEWED, event);
  }

  genericEvent(event: GenericTrackingEvent) {
    this.dispatch(EventStateActions.GENERIC_TRACKING_EVENT, event);
  }

  cartViewed(event: CartViewedEvent) {
    this.dispatch(EventStateActions.CART_VIEWED, event);
  }

  menuViewed(event: MenuViewedEvent) {
    this.dispatch(EventStateActions.MENU_VIEWED, event);
  }

  discountAdded(event: DiscountAddedEvent) {
    this.dispatch(EventStateActions.DISCOUNT_ADDED, event);
  }

  startOrder(event: StartOrderEvent) {
    this.dispatch(EventStateActions.START_ORDER, event);
  }

  setRWGToken(token: string | null) {
    this.dispatch(EventStateActions.RWG_TOKEN, token);
  }
}
