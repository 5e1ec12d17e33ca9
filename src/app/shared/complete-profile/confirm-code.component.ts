/*
 * Confirms a new member's account with the code they type, inside the dialog that asks for it. The
 * pending confirmation is read once at creation and serves both the submission and the request for
 * another code. A submission runs in the `Saving` of the parent and ends in one of the two
 * outputs, or in an error that leaves the form open. Requests for another code have a `Saving` of
 * their own, and a timer decides when the next one is offered.
 */
import { Component, NgZone, inject, input, output, signal } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountConfirmation } from '../../../core/account/account-confirmation.service';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';
import { PendingAccountConfirmation } from '../../../core/models/credential.model';
import { MParticleEventType } from '../../../core/native/mparticle';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { formCheck } from '../../../core/shell/form-check';
import { Saving } from '../../../core/shell/saving';
import { SendsDirective } from '../../../core/shell/sends.directive';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { AccountCreatedEvent } from '../../../core/state/event.models';
import { textsOf } from '../../../core/util/failure-texts';
import { isRefusal } from '../../../core/util/ordering-failure';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { MParticleService } from '../../analytics/mparticle.service';
import { Environment } from '../../settings/environment';
import { FieldComponent } from '../field.component';

/** Delays before another code is offered, because an e-mail takes a while. */
const FIRST_RESEND_MS = 10_000;
/**
 * Counts from a resend that succeeded. After a failed one there is no wait.
 */
const NEXT_RESEND_MS = 30_000;

/** Asks a new member for the confirmation code, and can send another one. */
@Component({
  selector: 'app-confirm-code',
  templateUrl: './confirm-code.component.html',
  styleUrl: './confirm-code.component.css',
  imports: [BusyDirective, FieldComponent, ReactiveFormsModule, SendsDirective, SvgIconComponent, TranslatePipe],
})
export class ConfirmCodeComponent {
  readonly saving = input.required<Saving>();
  /** Emits after the member is confirmed and signed in. */
  readonly confirmed = output();
  /** Emits if the account is confirmed, but the member has to sign in. */
  readonly signInFailed = output();

  private readonly actions = inject(AppStateActions);
  private readonly accounts = inject(AccountConfirmation);
  private readonly events = inject(EventStateActions);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly mParticle = inject(MParticleService);
  private readonly zone = inject(NgZone);
  private readonly formIsValid = formCheck();
  private readonly text = texts('Confirmation_Signup');

  /** Read at the start, because a sign-in may remove this value from the state. */
  private readonly pending = inject(AppStateSelectors).now().pendingAccountConfirmation;
  /**
   * The sign-in name comes first here, while `welcome` prefers the e-mail address for analytics.
   */
  readonly authEmail = this.pending?.username ?? this.pending?.email ?? 'your email';
  /** The text before and after the e-mail address. */
  protected readonly message = this.text('input_code_message', { email: '|' }).split('|');

  readonly cpForm = inject(NonNullableFormBuilder).group({ confirmationCode: ['', Validators.required] });
  /**
   * Set only for a refused code without API v5, where it replaces the alert. Each new attempt
   * clears it.
   */
  readonly invalidCode = signal(false);
  readonly resending = new Saving();
  /** The content of the line below the field for the code. */
  readonly resendLine = signal<'nothing' | 'offer' | 'sent'>('nothing');

  /**
   * The first wait starts when the component is created, not when the code was sent.
   */
  constructor() {
    this.offerLater(FIRST_RESEND_MS);
  }

  async submitForm(): Promise<void> {
    const { pending } = this;
    if (!pending || !this.formIsValid(this.cpForm)) return;
    // Removes all whitespace, so a pasted "123 456" is sent as "123456".
    await this.saving().run(() => this.confirm(pending, this.cpForm.getRawValue().confirmationCode.replace(/\s/g, '')));
  }

  /**
   * Empties the line while the request runs. Success shows "sent" and brings the offer back after
   * 30 seconds; failure brings it back at once, so that the member can retry.
   */
  async resendCode(): Promise<void> {
    const { pending } = this;
    if (!pending) return;
    this.resendLine.set('nothing');
    const isSent = await this.resending.run(() => this.accounts.resend(pending));
    this.resendLine.set(isSent ? 'sent' : 'offer');
    if (isSent) this.offerLater(NEXT_RESEND_MS);
  }

  /**
   * Tells three results apart: confirmed and signed in, confirmed without a sign-in, and not
   * confirmed. Only the last one keeps the pending confirmation in the state, so that another code
   * can be tried.
   */
  private async confirm(pending: PendingAccountConfirmation, code: string): Promise<void> {
    this.invalidCode.set(false);
    try {
      const { isSignedIn, failure } = await this.accounts.confirm(pending, code);
      // Cleared even if the sign-in failed, because the account is confirmed by now and the code
      // is used up. The code below works with the `pending` parameter, not with the state.
      this.actions.setPendingAccountConfirmation(null);
      if (isSignedIn) return this.welcome(pending);
      this.report(failure);
      this.signInFailed.emit();
    } catch (failure) {
      this.report(failure);
      // With API v5 each failure gets an alert. Without it, a refusal only marks the code as
      // invalid, and other failures, such as a lost connection, still get the alert.
      if (Environment.supportsAPIv5 || !isRefusal(failure)) {
        // Not awaited, so the run in `submitForm` ends while the alert is still open.
        void tellGuest(this.actions, { title: 'Account update failed', failure, button: 'OK' });
      } else this.invalidCode.set(true);
    }
  }

  private welcome({ email, username }: PendingAccountConfirmation): void {
    this.events.accountCreated(new AccountCreatedEvent({ type: 'email', success: true }));
    this.mParticle.logMParticleEvent('Registered Account', MParticleEventType.Other, { email: email ?? username });
    this.confirmed.emit();
  }

  /**
   * Sends the first text that isn't empty, or "No answer" if there is none. It also reports a
   * failed sign-in after a correct code.
   */
  private report(failure: unknown): void {
    this.analytics.signUpFailed(textsOf(failure).find(Boolean) ?? 'No answer', 'Submit Code');
  }

  /**
   * Waits outside Angular's zone, because a pending timer inside it would keep the app from
   * becoming stable. The view learns of the change through the signal.
   */
  private offerLater(delay: number): void {
    this.zone.runOutsideAngular(() => setTimeout(() => this.resendLine.set('offer'), delay));
  }
}
