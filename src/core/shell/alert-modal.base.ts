import { Directive, computed, inject, input } from '@angular/core';
import { NonNullableFormBuilder, Validators } from '@angular/forms';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { closeOnStepBack } from './modal-closer';

/** What every alert dialog does. It only closes itself, saying how; `AlertService` passes the answer on. */
@Directive()
export abstract class AlertModalBase {
  private readonly actions = inject(AppStateActions);
  private readonly overlay = inject(IonModalToken, { optional: true }) as HTMLIonModalElement | null;

  /** Stays the alert that it was opened with, whatever is asked for meanwhile. */
  readonly content = input(inject(AppStateSelectors).now().alertContent ?? new AlertModalConfig());

  protected readonly lines = computed(() => (this.content().description ?? []).map((line) => String(line ?? '')));

  readonly favoriteForm = inject(NonNullableFormBuilder).group({
    name: ['', [Validators.required, Validators.maxLength(24)]],
  });
  readonly form = this.favoriteForm.controls;

  constructor() {
    closeOnStepBack(() => void this.close());
  }

  /** The main button. */
  agreeWithRules(): Promise<unknown> {
    this.submitForm();
    return this.dismissModal(true, 'confirm');
  }

  /** The second button, and the way back in the browser's history. */
  close(): Promise<unknown> {
    return this.dismissModal(false, 'cancel');
  }

  /** The corner button. Whoever closes a dialog that is closing already has nothing left to do. */
  async dismissModal(data = false, role?: string): Promise<unknown> {
    return this.overlay?.dismiss(data, role).catch(() => undefined);
  }

  /** What is wrong with the name, once something has been typed. */
  nameError(): string {
    const { name } = this.form;
    if (name.pristine) return '';
    if (name.hasError('required')) return 'Name is required.';
    return name.hasError('maxlength') ? 'Name must be no more than 24 characters long.' : '';
  }

  /** Keeps the name that a favourite shall have. */
  submitForm(): void {
    if (!this.content().hasFormField) return;
    this.actions.setFavoriteName(this.favoriteForm.valid ? this.form.name.value : null);
  }
}
