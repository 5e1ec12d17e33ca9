import { Directive, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { MemberSession } from '../api/member-session.service';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { Login } from '../models/credential.model';
import { CoreEnvironment } from '../settings/core-environment';
import { formCheck } from '../shell/form-check';
import { Saving } from '../shell/saving';
import { WayBack } from '../shell/way-back.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { AccountError, LoginError, identityFailure } from '../util/identity-failure';
import { confirmationOf } from './pending-confirmation';
import { RememberMeService } from './remember-me.service';

const TEXTS: Partial<Record<string, string>> = {
  [LoginError.INCORRECT_CREDENTIALS]: 'email_and_password_dont_match',
  [AccountError.TOO_MANY_TRIES]: 'password.too_many_failed_attempts',
};

/** A bot check in the form. */
interface Captcha {
  start(): void;
  reset(): void;
}

/** Signs in with an e-mail address and a password, then opens the previous page. The brand draws the form. */
@Directive()
export abstract class SignInFormBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly router = inject(Router);
  protected readonly state = inject(AppStateSelectors).now;
  private readonly session = inject(MemberSession);
  private readonly memory = inject(RememberMeService);
  private readonly wayBack = inject(WayBack);
  private readonly skipsCaptcha = inject(ActivatedRoute).snapshot.queryParamMap.has('suppresscaptcha');
  private readonly isReady = formCheck();
  protected readonly text = texts('Error');

  /** The brand's bot check, if any. It must pass its result to `updateCaptcha`. */
  protected readonly captcha?: Captcha;
  private captchaValue?: string;

  readonly signInForm = new FormGroup({
    email: new FormControl(this.memory.getRememberMeEmailDecrypted() ?? '', [Validators.required, Validators.email]),
    password: new FormControl('', Validators.required),
    rememberMe: new FormControl(false),
  });
  readonly signingIn = new Saving((failure) => this.textFor(failure));

  async submitLogin(): Promise<void> {
    if (this.captcha && !this.captchaValue && !this.skipsCaptcha) return this.captcha.start();
    if (!this.isReady(this.signInForm)) return;
    await this.signingIn.run(() => this.signIn());
  }

  updateCaptcha(answer: string): Promise<void> {
    this.captchaValue = answer;
    return this.submitLogin();
  }

  /** The next page if there is no earlier one. */
  protected startPage(): string {
    return '/order';
  }

  /** Opens the previous page, or else the start page. */
  protected async hanleSuccess(): Promise<void> {
    this.memory.rememberAndEncryptEmail(this.signInForm);
    // Ignore a page that can't be loaded: the member is signed in, and the app reports the failure itself.
    await this.wayBack.returnToPage(this.startPage()).catch(() => false);
    // The page stays in memory, so remove the password.
    this.signInForm.reset({ email: this.memory.getRememberMeEmailDecrypted() ?? '' });
  }

  /** Asks for the confirmation code if the account isn't confirmed yet. */
  protected processErr(failure: unknown, password: string): void {
    this.captcha?.reset();
    this.captchaValue = undefined;
    const { code, unconfirmed } = identityFailure(failure);
    if (code === LoginError.USER_IS_NOT_CONFIRMED && unconfirmed) {
      this.actions.setPendingAccountConfirmation(confirmationOf(unconfirmed, password));
    }
    if (!CoreEnvironment.production) {
      alert(`Error: ${JSON.stringify(failure)} THIS MESSAGE WILL NOT BE SHOWN IN PRODUCTION`);
    }
  }

  private async signIn(): Promise<void> {
    // Read the form now, because it loses its password if the guest leaves the page.
    const { email, password } = this.signInForm.getRawValue() as { email: string; password: string };
    if (await this.migrate(email)) {
      await this.router.navigate(['/account/forgot-password'], { queryParams: { migrate: 1, email } });
      return;
    }
    const isSameGuest = this.session.guestCheck();
    try {
      const member = await this.actions.authenticate(new Login({ login: email, password }), this.captchaValue);
      if (!member) throw new Error('Nobody has been signed in.');
    } catch (failure) {
      // At a kiosk, the next guest must not be asked for this member's code.
      if (isSameGuest()) this.processErr(failure, password);
      throw failure;
    }
    await this.hanleSuccess();
  }

  /** Moves a member of an older account system, who must then choose a new password. Returns `false` for all others. */
  private migrate(email: string): Promise<boolean> {
    return this.actions.migrateUser(email).then(
      () => true,
      () => false,
    );
  }

  /**
   * Returns the text for a failure; empty if the prompt for the confirmation code or the bot check shows the problem.
   */
  private textFor(failure: unknown): string {
    const { code, unconfirmed } = identityFailure(failure);
    const isTold = code === LoginError.CAPTCHA_REQUIRED ? this.captcha : unconfirmed;
    return isTold ? '' : this.text(TEXTS[code ?? ''] ?? 'rate_limit');
  }
}
