import { AppStateAction, AppStateActionType as App } from './app-state';
import { EventState, EventStateActionType as Type } from './event-state';
import { FieldPayloads, fieldReducer } from './field-reducer';
import { NO_MEMBER_REPORTS } from './member-data';

/** A new kind of report also needs changes in other files: see docs/how-we-build.md. */
const FIELDS = {
  [Type.ADD_TO_BASKET]: 'addedToBasket',
  [Type.REMOVE_FROM_BASKET]: 'removedFromBasket',
  [Type.PRODUCT_CLICKED]: 'productClicked',
  [Type.PRODUCT_IMPRESSION]: 'productImpressions',
  [Type.PRODUCT_VIEWED]: 'productViewed',
  [Type.CHECKOUT_CLICKED]: 'checkoutClicked',
  [Type.CHECKOUT]: 'checkout',
  [Type.CANCEL]: 'orderCancelled',
  [Type.CONTEXT]: 'context',
  [Type.PAGE_VIEWED]: 'pageViewed',
  [Type.ACCOUNT_CREATED]: 'accountCreated',
  [Type.ACCOUNT_LOGIN]: 'accountLogin',
  [Type.ACCOUNT_UPDATED]: 'accountUpdated',
  [Type.LOCATION_SEARCHED]: 'locationSearched',
  [Type.STORE_VIEWED]: 'storeViewed',
  [Type.CONFIRMATION]: 'confirmationPageViewed',
  [Type.GENERIC_TRACKING_EVENT]: 'genericTrackingEvent',
  [Type.CART_VIEWED]: 'cartViewed',
  [Type.MENU_VIEWED]: 'menuViewed',
  [Type.DISCOUNT_ADDED]: 'discountAdded',
  [Type.START_ORDER]: 'startOrder',
  [Type.RWG_TOKEN]: 'rwgToken',
} satisfies Record<string, keyof EventState>;

export type EventPayloads = FieldPayloads<EventState, typeof FIELDS>;

const TYPES = new Map(Object.entries(FIELDS).map(([type, field]) => [field, type as keyof EventPayloads]));

/** Returns the type of the action that sets a field. */
export function eventTypeOf(field: keyof EventState): keyof EventPayloads {
  return TYPES.get(field)!;
}

const putIntoField = fieldReducer<EventState>(FIELDS);

export function eventStateReducer(state: EventState | undefined, action: AppStateAction): EventState {
  const hasLeft = action.type === App.SESSION_ENDED || action.type === App.MEMBER_CHANGED;
  return hasLeft ? { ...state, ...NO_MEMBER_REPORTS } : putIntoField(state, action);
}
