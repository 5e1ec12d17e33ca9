import { FederationProvider } from '../models/federation-provider';
import { AddMethod } from './add-method';

/** Flags of the shell and of a sign-in through an outside service. A field that nothing has set yet is absent. */
export interface LocalAppState {
  navFlyoutOpen?: boolean;
  /** Whether the header shows. */
  navBarState?: boolean;
  /** Where the loyalty program runs; null means everywhere. */
  qualifyingLoyaltyZipCodes?: string[] | null;
  /** A new member has come back from an outside service, but her profile is not complete yet. */
  signingUpWithSSO?: boolean;
  signingInWithSSO?: boolean;
  federatedProvider?: FederationProvider | null;
  /** How the next product comes into the bag. */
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
