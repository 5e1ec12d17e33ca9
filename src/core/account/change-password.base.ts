import { Directive, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, Validators } from '@angular/forms';
import { distinctUntilChanged, map, skip } from 'rxjs';
import { MemberSession } from '../api/member-session.service';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { formCheck } from '../shell/form-check';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { memberKey } from '../state/member';
import { passwordRules } from '../util/account-form.validators';
import { levelsOf } from '../util/failure-texts';
import { waitForConnection } from '../util/wait-for-connection';
import { matchFieldValidator, noMatchFieldValidator } from '../util/form.validators';
import { AccountError, identityFailure } from '../util/identity-failure';

/** Changes a member's password. The brand draws the form. */
@Directive()
export abstract class ChangePasswordBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly text = texts('Error');
  private readonly session = inject(MemberSession);
  private readonly isReady = formCheck();
  private readonly state = inject(AppStateSelectors).now;

  readonly email = computed(() => this.state().authentication?.email);
  readonly passwordForm = inject(NonNullableFormBuilder).group({
    currentpassword: ['', Validators.required],
    newpassword: ['', [...passwordRules(), noMatchFieldValidator('currentpassword')]],
    newpasswordconfirm: ['', [Validators.required, matchFieldValidator('newpassword')]],
  });
  readonly changing = new Saving((failure) => this.textFor(failure));

  constructor() {
    const members = inject(AppStateSelectors).authentication.pipe(map(memberKey), distinctUntilChanged(), skip(1));
    members.pipe(takeUntilDestroyed()).subscribe(() => this.passwordForm.reset());
  }

  async submitPassword(): Promise<void> {
    if (!this.isReady(this.passwordForm)) return;
    // Read the form now, because it loses its passwords if the guest leaves the page.
    const { currentpassword, newpassword } = this.passwordForm.getRawValue();
    const isChanged = await this.changing.run(() =>
      this.session.whileSignedIn(() => this.change(currentpassword, newpassword)),
    );
    if (isChanged) this.passwordForm.reset();
    const title = isChanged ? 'Account Information Saved Successfully' : this.changing.failure();
    if (title) void tellGuest(this.actions, { title, button: 'OK', hasCloseButton: true });
  }

  /** For a wrong current password, some platforms only report that e-mail and password don't match. */
  protected textFor(failure: unknown): string {
    const isPairWrong = levelsOf(failure).some((level) => /email/.test((level as { message?: string }).message ?? ''));
    return isPairWrong ? this.text('password.current_password_invalid') : this.reasonFor(failure);
  }

  protected reasonFor(failure: unknown): string {
    const { code, fields, text } = identityFailure(failure);
    if (fields['current_password']) return this.text('password.current_password_invalid');
    if (code === AccountError.SAME_PASSWORD) return this.text('password.cannot_use_same_password');
    if (code === AccountError.NO_ANSWER) return text;
    return fields['password'] ?? this.text('password.reset');
  }

  /** Signs in again, because the platform soon ends the session of the old password. */
  private async change(currentpassword: string, newpassword: string): Promise<void> {
    try {
      await this.actions.updatePassword({ currentpassword, newpassword });
    } catch (failure) {
      if ((await this.mayBeChanged(failure)) && (await this.actions.signInAgain(newpassword))) return;
      throw failure;
    }
    await this.actions.signInAgain(newpassword);
  }

  /**
   * Whether the new password may be valid despite the failure. If the browser has sent the request twice, the platform
   * refuses the second one, because the current password has changed. Then it has also ended the session. Check this
   * before a sign-in, because a wrong password would cost another attempt, and the platform locks accounts after some.
   */
  private async mayBeChanged(failure: unknown): Promise<boolean> {
    if (identityFailure(failure).code !== AccountError.NO_ANSWER) return this.actions.hasSessionEnded();
    await waitForConnection();
    return true;
  }
}
