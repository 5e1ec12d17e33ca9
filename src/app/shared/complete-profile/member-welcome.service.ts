import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { STYLED_ALERT_TITLES } from '../../../core/shell/alert-words';
import { WayBack } from '../../../core/shell/way-back.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { PunchhHelperService } from '../rewards/punchh-helper.service';

interface Welcome {
  /** Whether the account is older than the rewards program. */
  isMigrated?: boolean;
  /** Whether the member has signed up with another service, which has already returned to the earlier page. */
  isSSOSignUp?: boolean;
}

const REWARDS = 'Now you can start earning Zivar to unlock tasty Rewards!';
const NO_REWARDS =
  '"Perkwell" is currently not available in your area. We will have "Perkwell" in all locations coming soon, and free tasty burgers just for you!';

/** Shows the result of a sign-up, and can open the next page. */
@Injectable({ providedIn: 'root' })
export class MemberWelcome {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly router = inject(Router);
  private readonly wayBack = inject(WayBack);
  private readonly rewards = inject(PunchhHelperService);

  async showSignUpSuccessModal({ isMigrated = false, isSSOSignUp = false }: Welcome = {}): Promise<void> {
    const isEligible = this.rewards.isUserEligibleForRewardsProgram(false);
    const hasRestaurant = !!this.state().selectedLocation;
    const button = hasRestaurant ? 'Continue Order' : 'Start Order';
    if (isEligible && isMigrated) {
      const subTitle = STYLED_ALERT_TITLES.accountMigrated;
      await tellGuest(this.actions, { title: 'Welcome to Perkwell™', text: REWARDS, button, subTitle });
      return;
    }
    const words = isEligible
      ? { title: 'Account Created!', text: REWARDS }
      : { title: 'Shoot... No Zivar Yet', text: NO_REWARDS };
    const goesOn = await tellGuest(this.actions, { ...words, button, subTitle: STYLED_ALERT_TITLES.accountCreated });
    if (!goesOn || isSSOSignUp) return;
    await this.router.navigateByUrl(hasRestaurant ? '/order/my-bag' : (this.lastPage() ?? '/'));
  }

  /** Shows that the account is confirmed, then opens the sign-in. */
  async loginRedirectModal(): Promise<void> {
    await tellGuest(this.actions, {
      title: 'Your account is confirmed!',
      text: 'Please log in to continue.',
      button: 'Log in',
      subTitle: STYLED_ALERT_TITLES.accountCreated,
    });
    await this.router.navigateByUrl('/account/login');
  }

  /** Returns the page before the account pages; `null` if there is none, or if the member has left those pages. */
  lastPage(): string | null {
    return this.router.url.includes('account') ? this.wayBack.address() : null;
  }
}
