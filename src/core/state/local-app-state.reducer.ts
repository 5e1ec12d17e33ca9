/*
 * Connects the action types of the local slice to the fields they set, for the reducer and for the
 * payload types.
 */
import { FieldPayloads, fieldReducer } from './field-reducer';
import { LocalAppState, LocalAppStateActionType as Type } from './local-app-state';

/**
 * `satisfies` checks the field names but keeps their literal types, from which `FieldPayloads`
 * finds each payload's type.
 */
const FIELDS = {
  [Type.SET_NAV_FLYOUT_OPEN]: 'navFlyoutOpen',
  [Type.QUALIFYING_LOYALTY_ZIPCODES]: 'qualifyingLoyaltyZipCodes',
  [Type.SET_SIGNING_UP_WITH_SSO]: 'signingUpWithSSO',
  [Type.SET_SIGNING_IN_WITH_SSO]: 'signingInWithSSO',
  [Type.SET_FEDERATED_PROVIDER]: 'federatedProvider',
  [Type.SET_NAV_BAR_STATE]: 'navBarState',
  [Type.SET_ORDER_METHOD_TYPE]: 'setOrderMethodType',
} satisfies Record<string, keyof LocalAppState>;

export type LocalAppPayloads = FieldPayloads<LocalAppState, typeof FIELDS>;

export const localAppStateReducer = fieldReducer<LocalAppState>(FIELDS);
