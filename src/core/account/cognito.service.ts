import { DOCUMENT, Injectable, Injector, inject } from '@angular/core';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { freshSignInPage, hostedQuery } from '../identity/hosted-query';
import { CognitoUser } from '../models/credential.model';
import { FederationProvider } from '../models/federation-provider';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { OrderService } from '../orders/order.service';
import { CoreEnvironment } from '../settings/core-environment';
import { callbackBrowser } from '../shell/callback-browser';
import { OnDemand } from '../shell/on-demand.service';
import { siteOpener } from '../shell/site-opener';
import { Logger } from '../util/logger.service';
import { setSignInMarker } from '../util/sign-in-marker';
import { Preferences, PreferencesForm, preferencesForm } from './preferences';

/** A profile of the older account system. In an update, a missing field counts as `false` or empty. */
export interface CognitoProfile {
  firstname?: string | null;
  lastname?: string | null;
  emailaddress?: string | null;
  marketing_email_subscription?: boolean;
  marketing_pn_subscription?: boolean;
  contactnumber?: string | null;
  birthday?: string | null;
  optin?: boolean;
  emailreceipts?: boolean;
  marketingsms?: boolean;
  followups?: boolean;
  upsell?: boolean;
  zipcode?: string | null;
  terms_accept_date?: string | boolean;
}

/** For pages of members whose accounts are in a Cognito user pool. */
@Injectable({ providedIn: 'root' })
export class CognitoService {
  private readonly actions = inject(AppStateActions);
  private readonly orders = inject(OrderService);
  private readonly injector = inject(Injector);
  private readonly onDemand = inject(OnDemand);
  private readonly host = inject(DOCUMENT).location.hostname;
  private readonly goTo = siteOpener();
  private readonly openAbove = callbackBrowser();
  private readonly logger = new Logger('CognitoService');

  /** URL of the user pool's own sign-in page. */
  redirectUri(): string {
    const { cognitoEndpoint, cognitoResponseType, cognitoClientId, cognitoRedirectUri } = CoreEnvironment;
    const query = hostedQuery(cognitoResponseType, cognitoClientId, cognitoRedirectUri);
    return freshSignInPage(cognitoEndpoint, query, this.host);
  }

  /** Reloads the member's data in the background. */
  doRefresh(): void {
    const { actions } = this;
    const reads = [actions.getCognitoUser(), actions.getWalletRewards(), actions.getLoyaltyHistory()];
    for (const read of [...reads, this.orders.doRefresh()]) read.catch(() => undefined);
  }

  /** Returns the request for a changed profile. */
  updateUser(profile: CognitoProfile): LoyaltyContactProfile {
    return new LoyaltyContactProfile(new CognitoUser({ ...profile }));
  }

  /** Loads the member's preferences. */
  async createContactOptionsForm(): Promise<PreferencesForm> {
    const known = (await this.actions.getCognitoUser()) as Partial<Preferences> | null;
    return preferencesForm({ optin: known?.optin, marketingsms: known?.marketingsms });
  }

  /** Opens the sign-in page of another service. */
  async cognitoFederatedSignIn(provider: FederationProvider, redirectUri?: string): Promise<void> {
    try {
      const { CognitoIDP } = await this.onDemand.fetch(() => import('../identity/cognito-idp.service'));
      const { uri } = await this.injector.get(CognitoIDP).federatedSignInWithCognito(provider, redirectUri);
      setSignInMarker(uri);
      if (CoreEnvironment.isMobileApp) this.handleNativeCallbacks(uri);
      else this.goTo(uri);
    } catch (failure) {
      this.logger.error('[FederatedSignIn]{Error]', failure);
      void tellGuest(this.actions, { failure });
    }
  }

  handleNativeCallbacks(address: string): void {
    this.openAbove(address, CoreEnvironment.cognitoCallbackRedirectUri);
  }
}
