import { Injectable, inject } from '@angular/core';
import { GlobalModalService } from '../../../core/shell/global-modal.service';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { CompleteProfileModes as Modes } from './complete-profile-modes';
import { CustomCompleteProfileComponent } from './custom-complete-profile.component';

/** Forms on the page that ask for the same. */
const FORMS: Partial<Record<Modes, string>> = {
  [Modes.ZIPCODE]: '.zip-wrapper',
  [Modes.PHONE_NUMBER]: '.phone-wrapper',
};

/** Opens the complete-profile dialog, and no second one for the same question. */
@Injectable({ providedIn: 'root' })
export class ProfilePrompt {
  private readonly modals = inject(GlobalModalService);
  private readonly analytics = inject(CustomAnalyticsService);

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
    if (this.modals.isModalAlreadyQueued({ modalOptions })) return;
    if (mode === Modes.ZIPCODE) this.analytics.signUpSocialAccounts();
    void this.modals.addModal({ modalOptions });
  }
}
