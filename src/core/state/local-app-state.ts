import { FederationProvider } from '../models/federation-provider';
import { AddMethod } from './add-method';

/** Mainly flags of the shell and of a sign-in with another service. A field is missing until it is set. */
export interface LocalAppState {
  navFlyoutOpen?: boolean;
  /** Whether the header is visible. */
  navBarState?: boolean;
  /** Zip codes with the loyalty program. Without any, it is available everywhere. */
  qualifyingLoyaltyZipCodes?: string[] | null;
  /** Whether the guest signs up with another service, also while they complete the profile. */
  signingUpWithSSO?: boolean;
  signingInWithSSO?: boolean;
  federatedProvider?: FederationProvider | null;
  /** The kind of the last tapped suggestion, until the next addition to the bag is reported. */
  setOrderMethodType?: AddMethod | null;
}

/** Types of the actions on this slice, which `LocalAppStateActions` inherits as its own constants. */
export abstract class LocalAppStateActionType {
  static readonly SET_NAV_FLYOUT_OPEN = 'SET_NAV_FLYOUT_OPEN';
  static readonly QUALIFYING_LOYALTY_ZIPCODES = 'QUALIFYING_LOYALTY_ZIPCODES';
  static readonly SET_SIGNING_UP_WITH_SSO = 'SET_SIGNING_UP_WITH_SSO';
  static readonly SET_SIGNING_IN_WITH_SSO = 'SET_SIGNING_IN_WITH_SSO';
  static readonly SET_FEDERATED_PROVIDER = 'SET_FEDERATED_PROVIDER';
  static readonly SET_NAV_BAR_STATE = 'SET_NAV_BAR_STATE';
  static readonly SET_ORDER_METHOD_TYPE = 'SET_METHOD_TYPE';
}
