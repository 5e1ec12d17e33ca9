/*
 * Completes a password reset: the guest enters the e-mailed code and a new password, and this
 * class decides what follows the answer. The base class provides the form and the sending. It is
 * extended here by what may be sent again, where a guest goes after a success and which place
 * shows a failure. A refused code or password is reported at its own field, whereas other failures
 * open an alert.
 */
import { Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { CognitoForgotPasswordConfirmationBase } from '../../core/account/cognito-forgot-password-confirmation.base';
import { tellGuest } from '../../core/facade/alerts';
import { texts } from '../../core/i18n/texts';
import { BusyDirective } from '../../core/shell/busy.directive';
import { SendsDirective } from '../../core/shell/sends.directive';
import { stayCheck } from '../../core/shell/stay-check';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { WayBack } from '../../core/shell/way-back.service';
import { AccountError, identityFailure } from '../../core/util/identity-failure';
import { CloseButtonComponent } from '../shared/close-button.component';
import { FieldComponent } from '../shared/field.component';
import { PasswordFieldComponent } from '../shared/password-field.component';

const CODE_ERRORS: Partial<Record<string, string>> = {
  [AccountError.INVALID_CODE]: 'Incorrect confirmation code entered',
  [AccountError.TOO_MANY_TRIES]: 'Incorrect code entered please try again after some time',
};

/** The dialog for a new password and the code from the e-mail. */
@Component({
  selector: 'app-custom-forgot-password-confirmation',
  templateUrl: './custom-forgot-password-confirmation.component.html',
  styleUrl: './custom-forgot-password-confirmation.component.css',
  imports: [
    BusyDirective,
    CloseButtonComponent,
    FieldComponent,
    PasswordFieldComponent,
    ReactiveFormsModule,
    SendsDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomForgotPasswordConfirmationComponent extends CognitoForgotPasswordConfirmationBase {
  private readonly text = texts('Error.password');
  private readonly wayBack = inject(WayBack);

  /** After a refusal, allows the same input again, because there may only have been too many attempts. */
  protected canSubmit(): boolean {
    // Looks at each field instead of the whole form, since a field marked as refused would make
    // the form invalid and block another attempt.
    return Object.values(this.confirmationForm.controls).every((field) => field.valid || field.hasError('refused'));
  }

  protected override async submitSuccess(): Promise<void> {
    await this.close();
    // Taken once the dialog has closed and asked again after the alert, so it covers the time in
    // which the guest may have left.
    const isHere = stayCheck(this.router);
    const title = 'Account Information Saved Successfully';
    await tellGuest(this.actions, { title, button: 'OK', hasCloseButton: true });
    // A kiosk that is reset for the next guest also closes the alert.
    if (!isHere()) return;
    await (this.isSignedIn ? this.wayBack.returnToPage() : this.router.navigateByUrl('/account/login'));
  }

  /**
   * Goes from the specific to the general: first the code, then the password, and the alert only
   * if neither field can be blamed.
   */
  protected override submitFailure(failure: unknown): void {
    super.submitFailure(failure);
    const { confirmationCode, password } = this.confirmationForm.controls;
    const { code, fields, text } = identityFailure(failure);
    // A code that the table lacks gives undefined here, and the failure then goes on to the
    // password checks.
    const codeError = CODE_ERRORS[code ?? ''];
    if (codeError) return this.refuse(confirmationCode, codeError);
    const isOld = code === AccountError.SAME_PASSWORD;
    if (isOld || fields['password']) {
      return this.refuse(password, isOld ? this.text('cannot_use_same_password') : fields['password']);
    }
    // Without an answer the update wasn't refused, so the title is the failure's own text and not
    // the general apology.
    const isLost = code === AccountError.NO_ANSWER;
    const title = isLost ? text : 'Sorry but we cannot update your account at this time';
    void tellGuest(this.actions, { title, button: 'OK', hasCloseButton: true });
  }
}
