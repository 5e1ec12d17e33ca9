/*
 * Gives loyalty screens one place to show rewards, start reloads and build data for profiles and
 * Apple sign-in. Both ways to open a reward work out whether the points suffice, pass that to a
 * dialog and read its answer: one then navigates itself, the other hands the answer to its caller.
 * The other methods build objects and forms, or pass the call on to the API or the loyalty
 * service.
 */
import { DOCUMENT, Injectable, inject } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { ContactOptions } from '../core/models/contact.model';
import { LoyaltyContactProfile } from '../core/models/loyalty-contact-profile.model';
import { PunchhAppleConnect } from '../core/models/punchh-auth.model';
import { PunchhChallenge, PunchhUser } from '../core/models/punchh.model';
import { LoyaltyReward, LoyaltyStoreOffer } from '../core/models/reward';
import { User } from '../core/models/user.model';
import { AppleCredential } from '../core/native/apple-sign-in.adapter';
import { CoreEnvironment } from '../core/settings/core-environment';
import { Modals } from '../core/shell/modals';
import { ScreenLoader } from '../core/shell/screen-loader';
import { UtilService } from '../core/util/util.service';
import { PunchhApiService } from './punchh-api.service';
import { PunchhLoyaltyService } from './punchh-loyalty.service';
import { portalAddress } from './punchh-portal-login.guard';

/** A reward of the member, or one to buy. */
export type AnyReward = LoyaltyReward | LoyaltyStoreOffer;

/** The result of Apple's script in a browser. It has the name only the first time. */
export interface AppleWebAnswer {
  authorization: { id_token: string; code: string; state?: string };
  user?: { name?: { firstName?: string; lastName?: string } };
}

/**
 * The import runs only when the loader is called, so the component is fetched on demand.
 */
const defaultDetails: ScreenLoader = () =>
  import('./reward-details/punchh-reward-details.component').then((file) => file.PunchhRewardDetailsComponent);

/** Helpers for screens of the loyalty program. */
@Injectable({ providedIn: 'root' })
export class PunchhService {
  private readonly router = inject(Router);
  private readonly actions = inject(AppStateActions);
  private readonly api = inject(PunchhApiService);
  private readonly loyalty = inject(PunchhLoyaltyService);
  private readonly util = inject(UtilService);
  private readonly host = inject(DOCUMENT).location.hostname;
  private readonly modals = new Modals();

  /** Falls back to the brand's default image. */
  getRewardImage(reward?: AnyReward | null): string {
    // An empty address also leads to the default, hence || and not ??.
    return reward?.getImageUri() || (CoreEnvironment.emptyRewardImage ?? '');
  }

  isPurchasableReward(reward: AnyReward): reward is LoyaltyStoreOffer {
    // The in operator also finds inherited methods, so having getPrice is what counts, not the
    // price.
    return 'getPrice' in reward;
  }

  /** Reloads points, wallet and orders in the background. After a failure, the previous data remains. */
  doRefresh(): void {
    const { actions } = this;
    const loyalty = [actions.getPunchhUser(), actions.getWalletRewards()];
    for (const reload of [...loyalty, actions.getRecentOrders(), actions.getFavoriteOrders()]) {
      // Each reload has its own catch, so that one failure neither affects the others nor becomes
      // an unhandled rejection.
      reload.catch(() => undefined);
    }
  }

  /** Shows a reward with its code. Opens "/menu" if the member then wants to order. */
  async openScanReward(reward: AnyReward, points: number, details = defaultDetails): Promise<void> {
    const data = { reward, isUnblocked: this.isWithin(points, reward), scanReward: true };
    const wantsOrder = await this.modals.ask(details, {
      label: 'Reward Code',
      cssClass: 'scan-reward-detail',
      props: { data },
    });
    // A falsy answer, such as undefined, leaves the member on the current page.
    if (wantsOrder) await this.router.navigateByUrl('/menu');
  }

  /**
   * False for a reward without a price or with a price of 0, however many points there are. For a
   * price of 150, 100 points give false and 150 give true.
   */
  private isWithin(points: number, reward: AnyReward): boolean {
    const price = this.isPurchasableReward(reward) ? reward.getPrice() : 0;
    return price > 0 && points >= price;
  }

  // For other brands.

  redirectUri(): string {
    return portalAddress(this.host);
  }

  /**
   * Unlike openScanReward, leaves the next step to the caller. A dialog closed without an answer
   * gives false.
   */
  async openRewardDetails(reward: AnyReward, points: number, details = defaultDetails): Promise<boolean> {
    const data = { reward, isUnblocked: this.isWithin(points, reward), scanReward: false };
    return !!(await this.modals.ask(details, { label: 'Reward Details', cssClass: 'redeem-reward', props: { data } }));
  }

  /**
   * Only builds the profile and sends nothing. The two subscription flags are neighbouring
   * booleans, so swapping them would still compile.
   */
  updateUser(
    first_name: string,
    last_name: string,
    email: string,
    marketing_email_subscription: boolean,
    marketing_pn_subscription: boolean,
    phone: string,
  ): LoyaltyContactProfile {
    const subscriptions = { marketing_email_subscription, marketing_pn_subscription };
    return new LoyaltyContactProfile(new PunchhUser({ first_name, last_name, email, phone, ...subscriptions }));
  }

  async createContactOptionsForm(user: User, options?: ContactOptions | null): Promise<FormGroup> {
    // This form has a single field, filled from the user; the options are ignored.
    if (CoreEnvironment.salesForceProfile) return new FormGroup({ optin: new FormControl(user.gorvel?.['smsOptIn']) });
    // A saved false stays false, because ?? replaces only null and undefined. The last three
    // controls start as null.
    return new FormGroup({
      optin: new FormControl(options?.optin ?? false),
      emailreceipts: new FormControl(options?.emailreceipts ?? true),
      sms_opt_in: new FormControl(options?.sms_opt_in ?? false),
      marketing_email_subscription: new FormControl(),
      marketing_pn_subscription: new FormControl(),
      sms_subscription: new FormControl(),
    });
  }

  getPunchhAppleConnect(answer: AppleWebAnswer | AppleCredential): PunchhAppleConnect {
    // Only the browser's answer nests its tokens under authorization, so that key tells the two
    // formats apart.
    if (!('authorization' in answer)) {
      const { fullName, identityToken, authorizationCode } = answer;
      const user = appleUser(fullName?.givenName, fullName?.familyName, identityToken, authorizationCode);
      // No state is taken from the phone's answer, so UtilService supplies it.
      return new PunchhAppleConnect({ user, state: this.util.gorvelAppleState() });
    }
    const { authorization, user: person } = answer;
    const user = appleUser(person?.name?.firstName, person?.name?.lastName, authorization.id_token, authorization.code);
    return new PunchhAppleConnect({ user, state: authorization.state });
  }

  getBankedRewards(amount: number) {
    return this.api.createRedemptionFromBankedCurrencyPunchh(amount);
  }

  getProfileFieldQuestions() {
    return this.api.getUserProfileFieldQuestions();
  }

  createPunchhRedemptionFromBankedCurrency(amount: number) {
    return this.loyalty.createPunchhRedemptionFromBankedCurrency(amount);
  }

  fetchPunchhChallenges(): Promise<PunchhChallenge[]> {
    return this.loyalty.fetchPunchhChallenges();
  }
}

/**
 * Missing names become empty strings; the defaults replace undefined, but not null. With only the
 * first name Ann, last_name is ''.
 */
function appleUser(first_name = '', last_name = '', external_source_id: string, authorization_code: string) {
  return { first_name, last_name, external_source_id, authorization_code };
}
