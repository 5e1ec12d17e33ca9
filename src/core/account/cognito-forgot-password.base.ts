import { Directive, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Subject, exhaustMap, filter, map, merge } from 'rxjs';
import { BRAND_SCREENS } from '../shell/brand-screens';
import { Modals } from '../shell/modals';
import { PendingReset } from './cognito-forgot-password-confirmation.base';
import { ForgotPasswordFormBase } from './forgot-password-form.base';

const plainScreen = () =>
  import('./cognito-forgot-password-confirmation.component').then(
    (file) => file.CognitoForgotPasswordConfirmationComponent,
  );

/** After the request, opens a dialog for the code and the new password. The link in the e-mail opens it, too. */
@Directive()
export abstract class CognitoForgotPasswordBase extends ForgotPasswordFormBase {
  private readonly modals = new Modals();
  private readonly screens = inject(BRAND_SCREENS);
  private readonly answers = new Subject<PendingReset>();

  constructor() {
    super();
    const links = inject(ActivatedRoute).queryParamMap.pipe(
      map((query) => ({ userName: query.get('email'), confirmationCode: query.get('code') })),
      filter(({ userName }) => !!userName),
    );
    const resets = merge(links, this.answers).pipe(exhaustMap((reset) => this.launchConfirmationModal(reset)));
    resets.pipe(takeUntilDestroyed()).subscribe();
  }

  async launchConfirmationModal(confirmationData: PendingReset): Promise<void> {
    await this.modals.ask(this.screens.newPassword ?? plainScreen, {
      label: 'Update Your Password',
      props: { confirmationData },
      cssClass: 'sheet time-modal',
      backdropDismiss: false,
    });
  }

  protected override onPasswordSuccess(answer: unknown): void {
    this.answers.next(answer as PendingReset);
  }
}
