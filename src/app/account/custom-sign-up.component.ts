/*
 * Registers a new member from the form and reports to analytics how that went. `submitSignUpForm`
 * is the way in: it stops if a registration is already running, does the side work for a valid or
 * an invalid form, and then hands over to the inherited `submitSignUp`. The two overrides hook
 * reports into steps of the base class: `alertUser` reports each text as a failure, and
 * `handleCognitoSignupVerification` tells the tracking services about the new member. What the
 * member typed stays in the inherited `signUpForm`, while the error texts are prepared once for
 * the template.
 */
import { Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { SignUpFormBase } from '../../core/account/sign-up-form.base';
import { NewMember, PendingSignUp } from '../../core/account/sign-up-request';
import { MParticleEventType } from '../../core/native/mparticle';
import { PerformanceTraces } from '../../core/native/performance-traces.adapter';
import { SavePasswordPrompt } from '../../core/native/save-password-prompt.adapter';
import { BusyDirective } from '../../core/shell/busy.directive';
import { DashboardService } from '../../core/shell/dashboard.service';
import { DigitsDirective } from '../../core/util/digits.directive';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { Brand } from '../settings/brands.data';
import { CompanyPages } from '../settings/company-pages';
import { Environment } from '../settings/environment';
import { RadarService } from '../shared/arrival/radar.service';
import { AutofillDirective } from '../shared/autofill.directive';
import { FieldComponent } from '../shared/field.component';
import { PasswordFieldComponent } from '../shared/password-field.component';
import { SocialButtonsComponent } from '../shared/social-buttons.component';
import { SocialSignIn } from '../shared/social-sign-in.service';
import { TermsCheckComponent } from '../shared/terms-check.component';
import { registrationReport } from './registration-report';

const TRACE = 'user_initiated: Sign up button on sign up screen';
/**
 * Goes with both kinds of failure, invalid fields and alerts, so that they are reported under the
 * same step.
 */
const STEP = 'Submit Form';

/** The form for new members, with the buttons for accounts of other services. */
@Component({
  selector: 'app-custom-sign-up',
  templateUrl: './custom-sign-up.component.html',
  styleUrl: './custom-sign-up.component.css',
  imports: [
    AutofillDirective,
    BusyDirective,
    DigitsDirective,
    FieldComponent,
    PasswordFieldComponent,
    ReactiveFormsModule,
    SocialButtonsComponent,
    TermsCheckComponent,
    TranslatePipe,
  ],
})
export class CustomSignUpComponent extends SignUpFormBase {
  /** Whether to show the texts for guests who have just ordered. */
  readonly confirmationSignUp = input(false);

  private readonly dashboard = inject(DashboardService);
  private readonly social = inject(SocialSignIn);
  private readonly traces = inject(PerformanceTraces);
  private readonly savePassword = inject(SavePasswordPrompt);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly mParticle = inject(MParticleService);
  private readonly radar = inject(RadarService);
  /**
   * Taken once when the component is created, and reused for every report, so it doesn't move on
   * with a second attempt.
   */
  private readonly date = new Date().toISOString();

  protected readonly vendorName = Environment.vendorName;
  /** The page that says which personal data is collected, and how to forbid its sale. */
  protected readonly notice = Brand.californiaPrivacy
    ? { label: 'California Privacy Policy', url: Brand.californiaPrivacy }
    : { label: 'Privacy Policy', url: CompanyPages.privacy };

  /**
   * An initializer may call the inherited `text` here, because the base class is fully constructed
   * before the fields of this class are set.
   */
  protected readonly errors = this.errorTexts();

  async submitSignUpForm(): Promise<void> {
    // A second tap during a running registration must end here, before it causes another prompt,
    // report or trace.
    if (this.registering.isRunning()) return;
    if (this.signUpForm.valid) {
      // Only a valid form ends the social attempt; with an invalid one it is left as it is.
      this.social.endAttempt();
      this.callSavePasswordPrompt();
    } else this.logFormErrors();
    // Also reached with an invalid form, which the base class then has to handle. The argument is
    // evaluated first, so the submission has already begun when `time` receives its promise.
    await this.traces.time(TRACE, this.submitSignUp());
  }

  /** Reports the names of the wrong fields, but not their values. */
  logFormErrors(): void {
    // Looks at the single controls only. An error set on the form as a whole would make it invalid
    // but add no name here.
    const wrong = Object.entries(this.signUpForm.controls).filter(([, control]) => control.invalid);
    // Sorted, so that the same set of wrong fields gives the same text: `zip` and `email` become
    // "Invalid fields: email, zip".
    const names = wrong.map(([name]) => name).sort();
    this.analytics.signUpFailed(`Invalid fields: ${names.join(', ')}`, STEP);
  }

  callSavePasswordPrompt(): void {
    const { email, password } = this.signUpForm.getRawValue();
    // Only the phone app asks, and the submission goes on without waiting for the answer.
    if (Environment.isMobileApp) this.savePassword.ask(email, password);
  }

  reformatDate(event: Event): void {
    this.dashboard.reformatDate(event, this.signUpForm, 'birthday', true);
  }

  protected override handleCognitoSignupVerification(answer: PendingSignUp, member: NewMember) {
    // The base class goes first, because its result holds the id needed for the report. The caller
    // gets that result unchanged.
    const pending = super.handleCognitoSignupVerification(answer, member);
    // `userId` wins over `sub`; `null` is passed on only if both are missing.
    this.logToMParticle(member, pending.userId ?? pending.sub ?? null);
    return pending;
  }

  protected override alertUser(text: string): void {
    this.analytics.signUpFailed(text, STEP);
    super.alertUser(text);
  }

  private logToMParticle(member: NewMember, userId: string | null): void {
    const email = member.email.toLowerCase();
    const { source } = this.mParticle;
    const report = registrationReport(member, { source, page: this.router.url, date: this.date });
    // Not awaited, so the calls below don't depend on how long this takes.
    void this.radar.setExternalId(email);
    // The user is registered before the event is logged, and both carry the same report.
    this.mParticle.registerMParticleUser(email, userId, report);
    this.mParticle.logMParticleEvent('Registration Start', MParticleEventType.Other, report);
  }

  /**
   * The outer keys are fields of the form, the inner ones the names of validation errors. A
   * renamed validator error needs the same new name here, or its text is no longer found.
   */
  private errorTexts() {
    const text = (key: string) => this.text(`Error.${key}`);
    // One text serves a missing, a short and a long zip code.
    const zip = text('zipcode_required');
    // An empty confirmation shows the same text as a different one.
    const mismatch = text('password.passwords_dont_match');
    const invalidChar = text('other_forms.invalid_character');
    return {
      firstName: {
        required: text('required_input.first_name_required'),
        maxlength: text('other_forms.first_name_max'),
        invalidChar,
      },
      lastName: {
        required: text('required_input.last_name_required'),
        maxlength: text('other_forms.last_name_max'),
        invalidChar,
      },
      email: {
        required: text('required_input.email_required'),
        maxlength: text('email.email_max_length'),
        invalidChar: text('other_forms.invalid_character_or_space'),
        emailDomain: text('other_forms.invalid_domain'),
        pattern: text('email.email_invalid'),
      },
      zip: { required: zip, minlength: zip, maxlength: zip },
      phone: {
        required: text('phone.phone_required'),
        maxlength: text('phone.phone_length_max'),
        minlength: text('phone.phone_length_min'),
      },
      password: { required: text('required_input.password_required'), maxlength: text('password.max') },
      confirmation: { required: mismatch, matchField: mismatch },
      birthday: { dateInvalid: text('invalid_format') },
    };
  }
}
