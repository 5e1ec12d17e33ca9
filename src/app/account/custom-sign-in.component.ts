/*
 * Signs a member in by e-mail and password, and adds the app's own steps around the base class.
 * Submitting ends a pending social attempt, offers to save the password and then runs the base
 * class's sign-in under a performance trace. A success is reported to analytics and location
 * services before the base class finishes it; a failure is reported after the base class has
 * handled it. The constructor adds a second way to a success, for a member who has just confirmed
 * the account.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { SignInFormBase } from '../../core/account/sign-in-form.base';
import { MParticleEventType } from '../../core/native/mparticle';
import { PerformanceTraces } from '../../core/native/performance-traces.adapter';
import { SavePasswordPrompt } from '../../core/native/save-password-prompt.adapter';
import { BusyDirective } from '../../core/shell/busy.directive';
import { SendsDirective } from '../../core/shell/sends.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { AccountError, LoginError, identityFailure } from '../../core/util/identity-failure';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { Environment } from '../settings/environment';
import { RadarService } from '../shared/arrival/radar.service';
import { AutofillDirective } from '../shared/autofill.directive';
import { FieldComponent } from '../shared/field.component';
import { PasswordFieldComponent } from '../shared/password-field.component';
import { SocialButtonsComponent } from '../shared/social-buttons.component';
import { SocialSignIn } from '../shared/social-sign-in.service';

const PAGE = '/account/login';
const TRACE = 'user_initiated: Login button login screen';

/** The sign-in form, with the buttons for accounts of other services. */
@Component({
  selector: 'app-custom-sign-in',
  templateUrl: './custom-sign-in.component.html',
  imports: [
    AutofillDirective,
    BusyDirective,
    FieldComponent,
    PasswordFieldComponent,
    ReactiveFormsModule,
    RouterLink,
    SocialButtonsComponent,
    SendsDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomSignInComponent extends SignInFormBase {
  private readonly platform = inject(Platform);
  private readonly social = inject(SocialSignIn);
  private readonly traces = inject(PerformanceTraces);
  private readonly savePassword = inject(SavePasswordPrompt);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly mParticle = inject(MParticleService);
  private readonly radar = inject(RadarService);

  protected readonly environment = Environment;
  /**
   * True only in the installed app, whereas the next field also holds for a phone's browser.
   */
  readonly isIosApp = !!Environment.isMobileApp && this.platform.is('ios');
  readonly isMobile = this.platform.is('ios') || this.platform.is('android');

  protected readonly emailErrors = {
    required: this.text('required_input.email_required'),
    email: this.text('email.email_invalid'),
  };
  protected readonly passwordErrors = { required: this.text('required_input.password_required') };

  constructor() {
    super();
    // In the older account system, a new member is signed in after entering the code in the dialog above this page.
    const isAwaited = () => !!this.state().pendingAccountConfirmation && this.router.url.startsWith(PAGE);
    // Both conditions are checked again for each user that arrives, so a user without a zip code,
    // or one that arrives on another page, doesn't count as a sign-in here.
    const members = inject(AppStateSelectors).cognitoUser.pipe(filter((user) => !!user?.zipcode && isAwaited()));
    // Without an argument, takeUntilDestroyed needs an injection context, so this has to stay in
    // the constructor. It ends the subscription together with the component.
    members.pipe(takeUntilDestroyed()).subscribe(() => this.hanleSuccess());
  }

  override async submitLogin(): Promise<void> {
    this.social.endAttempt();
    // Comes before the sign-in, because a successful one clears the form from which the prompt
    // takes its values.
    this.callSavePasswordPrompt();
    // The sign-in starts when the argument is evaluated, so the trace receives a promise that is
    // already running.
    await this.traces.time(TRACE, super.submitLogin());
  }

  /** Ignores an empty password, which would replace the saved one. */
  callSavePasswordPrompt(): void {
    const { email, password } = this.signInForm.value;
    if (Environment.isMobileApp && email && password) this.savePassword.ask(email, password);
  }

  protected override startPage(): string {
    // Phones start at recent orders, in the browser as well as in the app. Other devices start at
    // the locations.
    return this.isMobile ? '/order/recent' : '/location';
  }

  protected override async hanleSuccess(): Promise<void> {
    // The address has to be read before the base class clears the form. The report isn't awaited,
    // so slow analytics can't delay the next page.
    void this.report(this.signInForm.value.email!.toLowerCase());
    await super.hanleSuccess();
  }

  protected override processErr(failure: unknown, password: string): void {
    super.processErr(failure, password);
    const { code, text } = identityFailure(failure);
    // A requested captcha or a lost connection isn't a refused login, so neither is counted as a
    // failed one. Other failures are reported by code, or by their text if they have none.
    if (code !== LoginError.CAPTCHA_REQUIRED && code !== AccountError.NO_ANSWER) {
      this.analytics.loginFailed(code ?? text);
    }
  }

  private async report(email: string): Promise<void> {
    // The event waits until the user is known, and the location service needs the id that this
    // call returns.
    const id = await this.mParticle.loginMParticleUser(email);
    this.mParticle.logMParticleEvent('Logged In', MParticleEventType.Other, { email });
    await this.radar.setExternalId(email, id);
  }
}
