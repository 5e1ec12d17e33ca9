/*
 * Asks for an e-mail address and submits it to request a reset code. The base class supplies the
 * form, the submit method and the state of the request, and the template binds to them: it renders
 * nothing until the form exists, shows a failure above the button and marks the button as busy
 * during the request. Only the validation messages are defined here.
 */
import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { CognitoForgotPasswordBase } from '../../core/account/cognito-forgot-password.base';
import { BusyDirective } from '../../core/shell/busy.directive';
import { SendsDirective } from '../../core/shell/sends.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { AutofillDirective } from '../shared/autofill.directive';
import { FieldComponent } from '../shared/field.component';

/** The form that requests a reset code by e-mail. */
@Component({
  selector: 'app-custom-forgot-password',
  template: `
    <h1>Forgot Password?</h1>
    <p class="soft">No Problem, We'll help get your password reset for you.</p>
    @if (forgotPasswordForm(); as form) {
      <form class="stack" novalidate [formGroup]="form" (ngSubmit)="submit()">
        <app-field [label]="'Common.Labels.Email' | translate" [control]="form.controls.emailaddress" [errors]="errors">
          <input type="email" autocomplete="username" appAutofill formControlName="emailaddress" />
        </app-field>
        @if (asking.failure(); as text) {
          <p class="note note--error" role="alert"><svg type="alert-16"></svg>{{ text }}</p>
        }
        <button class="btn btn--block" [busy]="asking.isRunning()" [sends]="form">Continue</button>
      </form>
    }
  `,
  styles: '@media (min-width: 1024px) { p.soft { font-size: var(--text-p2); } }',
  imports: [
    AutofillDirective,
    BusyDirective,
    FieldComponent,
    ReactiveFormsModule,
    SendsDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomForgotPasswordComponent extends CognitoForgotPasswordBase {
  /**
   * The keys have to match the names under which Angular's validators report errors, for example
   * email for an address without an @. The 60 is only part of the message, so changing it here
   * doesn't change the limit itself.
   */
  protected readonly errors = {
    required: 'Email is required',
    maxlength: 'Email must be no more than 60 characters',
    email: 'Enter a valid email',
  };
}
