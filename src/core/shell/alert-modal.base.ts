import { Directive, computed, inject, input } from '@angular/core';
import { NonNullableFormBuilder, Validators } from '@angular/forms';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { closeOnStepBack } from './modal-closer';

/** Behaviour of all alert dialogs. `AlertService` handles the result. */
@Directive()
export abstract class AlertModalBase {
  private readonly actions = inject(AppStateActions);
  private readonly overlay = inject(IonModalToken, { optional: true }) as HTMLIonModalElement | null;

  /** The alert of this dialog. Doesn't change if another alert is requested. */
  readonly content = input(inject(AppStateSelectors).now().alertContent ?? new AlertModalConfig());

  protected readonly lines = computed(() => (this.content().description ?? []).map((line) => String(line ?? '')));

  readonly favoriteForm = inject(NonNullableFormBuilder).group({
    name: ['', [Validators.required, Validators.maxLength(24)]],
  });
  readonly form = this.favoriteForm.controls;

  constructor() {
    closeOnStepBack(() => void this.close());
  }

  /** Handles the main button. */
  agreeWithRules(): Promise<unknown> {
    this.submitForm();
    return this.dismissModal(true, 'confirm');
  }

  /** Handles the second button, Back in the browser, and `closeDialogs()`. */
  close(): Promise<unknown> {
    return this.dismissModal(false, 'cancel');
  }

  /** Closes the dialog. Does nothing if it is already closing. */
  async dismissModal(data = false, role?: string): Promise<unknown> {
    return this.overlay?.dismiss(data, role).catch(() => undefined);
  }

  /** Returns the error in the name; empty until the guest types or submits. */
  nameError(): string {
    const { name } = this.form;
    if (name.pristine) return '';
    if (name.hasError('required')) return 'Name is required.';
    return name.hasError('maxlength') ? 'Name must be no more than 24 characters long.' : '';
  }

  /** Stores the name of the favourite, if the alert asks for it. */
  submitForm(): void {
    if (!this.content().hasFormField) return;
    this.actions.setFavoriteName(this.favoriteForm.valid ? this.form.name.value : null);
  }
}
