import { Directive, inject } from '@angular/core';
import { NonNullableFormBuilder, Validators } from '@angular/forms';
import { Router } from '@angular/router';
import { MemberSession } from '../api/member-session.service';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { KountService } from '../identity/kount.service';
import { PendingAccountConfirmation, PendingProfileVerification } from '../models/credential.model';
import { CoreEnvironment } from '../settings/core-environment';
import { LoyaltyProviderType } from '../settings/provider-kinds';
import { formCheck } from '../shell/form-check';
import { Saving } from '../shell/saving';
import { WayBack } from '../shell/way-back.service';
import { monthDayRule, passwordRules } from '../util/account-form.validators';
import {
  EMAIL_PATTERN,
  emailDomainValidator,
  invalidCharValidator,
  matchFieldValidator,
  strictInvalidCharValidator,
} from '../util/form.validators';
import { AccountError, LoginError, identityFailure } from '../util/identity-failure';
import { confirmationOf } from './pending-confirmation';
import { NewMember, PendingSignUp, signUpRequest, waitingAccount } from './sign-up-request';

const TEXTS: Partial<Record<string, string>> = {
  [AccountError.EMAIL_EXISTS]: 'SignUp.error_signup_failed',
  [AccountError.KOUNT_REJECTION]: 'Error.signup_rejected',
  [LoginError.CAPTCHA_REQUIRED]: 'Error.hcaptcha',
};

/** Creates an account with an e-mail address and a password. The brand draws the form. */
@Directive()
export abstract class SignUpFormBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly router = inject(Router);
  protected readonly text = texts();
  private readonly session = inject(MemberSession);
  private readonly wayBack = inject(WayBack);
  private readonly forms = inject(NonNullableFormBuilder);
  private readonly kount = inject(KountService);
  private readonly isReady = formCheck();

  /** The loyalty program needs the zip code, because not all restaurants participate. */
  readonly asksZip = CoreEnvironment.loyaltyProvider === LoyaltyProviderType.PUNCHH;
  readonly registering = new Saving();
  /** The result of a bot check, if the brand has one; set by `updateCaptcha`. */
  private captchaValue: string | null = null;
  private form?: ReturnType<SignUpFormBase['constructForm']>;

  /** Created on first access, because a brand's `constructForm` may use its own fields. */
  get signUpForm() {
    return (this.form ??= this.constructForm());
  }

  constructForm() {
    const name = () => this.forms.control('', [Validators.required, Validators.maxLength(30), invalidCharValidator()]);
    const exactly = (length: number) => [
      Validators.required,
      Validators.minLength(length),
      Validators.maxLength(length),
    ];
    return this.forms.group({
      first_name: name(),
      last_name: name(),
      email: [
        '',
        [
          Validators.required,
          Validators.maxLength(60),
          Validators.pattern(EMAIL_PATTERN),
          strictInvalidCharValidator(),
          emailDomainValidator(),
        ],
      ],
      phone: ['', exactly(14)],
      password: ['', passwordRules()],
      password_confirmation: ['', [Validators.required, matchFieldValidator('password')]],
      terms_and_conditions: [false, Validators.requiredTrue],
      birthday: ['', monthDayRule()],
      zip: ['', this.asksZip ? exactly(5) : []],
      email_promo: [false],
      push_notifications: [false],
    });
  }

  async submitSignUp(): Promise<void> {
    if (this.isReady(this.signUpForm)) await this.registering.run(() => this.createAccount());
  }

  updateCaptcha(answer: string): Promise<void> {
    this.captchaValue = answer;
    return this.submitSignUp();
  }

  /** Called when the account needs a confirmation code. By default, opens the prompt for it. */
  protected handleCognitoSignupVerification(answer: PendingSignUp, member: NewMember): PendingAccountConfirmation {
    const pending = confirmationOf(waitingAccount(answer, member.email.toLowerCase()), member.password);
    this.actions.setPendingAccountConfirmation(pending);
    return pending;
  }

  /** Opens the previous page for a member who needs no confirmation code. */
  protected async handleSignupSuccess(): Promise<void> {
    await this.wayBack.returnToPage();
  }

  /** Shows the failure. For an unconfirmed account, asks for the confirmation code again instead. */
  protected handleSignupError(failure: unknown, { password }: NewMember): void {
    const { code, text, unconfirmed } = identityFailure(failure);
    this.captchaValue = null;
    this.actions.setPendingAccountConfirmation(unconfirmed ? confirmationOf(unconfirmed, password) : null);
    if (unconfirmed) return;
    if (!code && !CoreEnvironment.production) {
      const answer = JSON.stringify(failure);
      alert(`This is the exact response from cognito: ${answer} This message will not be shown in production`);
    }
    const general = this.text('Error.signup_failed');
    if (code === AccountError.PHONE_NUMBER_EXISTS) {
      this.alertUser(`${general}<br><br>${this.text('SignUp.phone_already_exists')}`);
    } else if (code === AccountError.NO_ANSWER) this.alertUser(text);
    else this.alertUser(this.text(TEXTS[code ?? ''] ?? 'Error.signup_failed'));
  }

  protected alertUser(text: string): void {
    void tellGuest(this.actions, { title: this.text('Error.something_wrong'), text, button: 'Ok' });
  }

  private async createAccount(): Promise<void> {
    // Read the form now, because it loses its password if the guest leaves the page.
    const member = this.signUpForm.getRawValue();
    const isSameGuest = this.session.guestCheck();
    this.kount.refreshSessionId();
    await this.kount.onDoCollectionClick();
    try {
      const request = signUpRequest(member, this.kount.getSessionID());
      const answer = await this.actions.createUser(request, this.captchaValue);
      if (answer instanceof PendingProfileVerification || answer instanceof PendingAccountConfirmation) {
        this.handleCognitoSignupVerification(answer, member);
        return;
      }
      if (!answer) throw new Error('Nobody has been signed in.');
    } catch (failure) {
      // At a kiosk, the next guest must not read this.
      return isSameGuest() ? this.handleSignupError(failure, member) : undefined;
    }
    // Ignore a page that can't be loaded: the sign-up has succeeded, and the app reports the failure itself.
    await this.handleSignupSuccess().catch(() => undefined);
  }
}
