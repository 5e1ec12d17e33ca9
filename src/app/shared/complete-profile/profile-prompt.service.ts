import { Injectable, inject } from '@angular/core';
import { GlobalModalService } from '../../../core/shell/global-modal.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { storeText } from '../../../core/util/browser-storage';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { CompleteProfileModes as Modes } from './complete-profile-modes';
import { CustomCompleteProfileComponent } from './custom-complete-profile.component';

/** Selectors of the dialog's own forms. */
const FORMS: Partial<Record<Modes, string>> = {
  [Modes.ZIPCODE]: '.zip-wrapper',
  [Modes.PHONE_NUMBER]: '.phone-wrapper',
};

/** Storage key for the id of the member whose sign-up was reported last. */
const REPORTED = 'gorvel-sign-up-reported';

/** Opens the complete-profile dialog, unless it already asks for the same data. */
@Injectable({ providedIn: 'root' })
export class ProfilePrompt {
  private readonly modals = inject(GlobalModalService);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly state = inject(AppStateSelectors).now;
  // These are fields, because the queue recognizes equal items by the same functions.
  private readonly isUnconfirmed = () => !!this.state().pendingAccountConfirmation;
  private readonly isSignedIn = () => !!(this.state().authentication ?? this.state().cognitoUser);

  open(mode: Modes): void {
    const form = FORMS[mode];
    if (form && document.querySelector(form)) return;
    const modalOptions = {
      component: CustomCompleteProfileComponent,
      componentProps: { mode },
      backdropDismiss: false,
      cssClass: 'sheet',
      htmlAttributes: { 'aria-label': 'Your account' },
    };
    const item = {
      modalOptions,
      waitsForDialogs: true,
      isDue: mode === Modes.CODE_CONFIRMATION ? this.isUnconfirmed : this.isSignedIn,
    };
    if (this.modals.isModalAlreadyQueued(item)) return;
    if (mode === Modes.ZIPCODE) this.reportSignUp();
    void this.modals.addModal(item);
  }

  /** Reports a sign-up only once, although the dialog opens at each start until the member has answered. */
  private reportSignUp(): void {
    const member = this.state().authentication?.userguid;
    if (member && localStorage.getItem(REPORTED) === member) return;
    if (member) storeText(localStorage, REPORTED, member);
    this.analytics.signUpSocialAccounts();
  }
}
