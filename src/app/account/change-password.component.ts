/*
 * Offers a member a form for a new password, and chooses the words for what can go wrong. The base
 * class brings the form and the helpers `text` and `reasonFor`; this class adds the texts for
 * invalid input and for a failed change. `isOffered` is set once, at creation, from the app's
 * settings.
 */
import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { ChangePasswordBase } from '../../core/account/change-password.base';
import { BusyDirective } from '../../core/shell/busy.directive';
import { SendsDirective } from '../../core/shell/sends.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { AccountError, LoginError, identityFailure } from '../../core/util/identity-failure';
import { Environment } from '../settings/environment';
import { PasswordFieldComponent } from '../shared/password-field.component';

/** The form on the account page where a member changes the password: `<app-change-password />`. */
@Component({
  selector: 'app-change-password',
  templateUrl: './change-password.component.html',
  styleUrl: './change-password.component.css',
  imports: [
    BusyDirective,
    PasswordFieldComponent,
    ReactiveFormsModule,
    SendsDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class ChangePasswordComponent extends ChangePasswordBase {
  /** Whether to show the form. If all members sign in with another service, they change their password there. */
  protected readonly isOffered = !Environment.thanx && !!Environment.supportsEditAccountInfo;

  /**
   * The inner keys are the names of validation errors, such as Angular's `required` and
   * `maxlength`. An error with another name has no text here.
   */
  protected readonly errors = {
    current: { required: this.text('required_input.password_required') },
    new: {
      required: 'New password is required.',
      maxlength: 'New password must be no more than 25 characters.',
      noMatchField: 'New password cannot match current password.',
    },
    confirm: { required: 'Confirm New password is required.', matchField: 'Passwords do not match.' },
  };

  /**
   * Tests two known codes first and leaves the rest to the base class. For example, "Attempt limit
   * exceeded" gives the text for too many attempts, while a list of password faults goes to
   * `reasonFor`.
   */
  protected override textFor(failure: unknown): string {
    const { code } = identityFailure(failure);
    if (code === LoginError.INCORRECT_CREDENTIALS) return 'You provided incorrect current password.';
    if (code === AccountError.TOO_MANY_TRIES) return this.text('password.too_many_failed_attempts');
    return this.reasonFor(failure);
  }
}
