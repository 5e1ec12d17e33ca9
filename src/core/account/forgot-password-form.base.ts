import { Directive, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, NonNullableFormBuilder, Validators } from '@angular/forms';
import { filter } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { formCheck } from '../shell/form-check';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** Requests a code to replace a forgotten password. */
@Directive()
export abstract class ForgotPasswordFormBase {
  protected readonly actions = inject(AppStateActions);
  private readonly forms = inject(NonNullableFormBuilder);
  private readonly isReady = formCheck();

  /** `null` if a member opens the page. */
  readonly forgotPasswordForm = signal<FormGroup<{ emailaddress: FormControl<string> }> | null>(null);
  readonly asking = new Saving();

  constructor() {
    const guests = inject(AppStateSelectors).authentication.pipe(filter((user) => !user));
    guests.pipe(takeUntilDestroyed()).subscribe(() => this.createForgotPasswordForm());
  }

  createForgotPasswordForm(): void {
    const rules = [Validators.required, Validators.email, Validators.maxLength(60)];
    this.forgotPasswordForm.set(this.forms.group({ emailaddress: ['', rules] }));
  }

  async submit(): Promise<void> {
    const form = this.forgotPasswordForm();
    if (!form || !this.isReady(form)) return;
    await this.asking.run(async () =>
      this.onPasswordSuccess(await this.actions.forgotPassword(form.getRawValue().emailaddress)),
    );
  }

  /** Called after the request, also if the account doesn't exist. */
  protected abstract onPasswordSuccess(answer: unknown): void;
}
