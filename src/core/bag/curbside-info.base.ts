import { Directive, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { AppStateActions } from '../facade/app-state-actions.service';
import { isCurbsideField } from '../models/curbside-field';
import { OrderCustomField } from '../models/custom-field.model';
import { CoreEnvironment } from '../settings/core-environment';
import { formCheck } from '../shell/form-check';
import { modalCloser } from '../shell/modal-closer';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** Asks what the guest's car looks like. Closes with true once the answers are saved. */
@Directive()
export abstract class CurbsideInfoBase {
  private readonly actions = inject(AppStateActions);
  private readonly formIsValid = formCheck();
  private readonly close = modalCloser();

  readonly basket = inject(AppStateSelectors).now().basket;
  readonly fields = this.basket?.customfields?.filter(isCurbsideField) ?? [];
  readonly saving = new Saving();
  private form?: ReturnType<typeof this.createForm>;

  /** Made when it is first asked for: by then a brand's own `createForm` finds all its fields. */
  get curbsideForm() {
    return (this.form ??= this.createForm());
  }

  createForm(): FormGroup<Record<string, FormControl<string | null>>> {
    const controls = this.fields.map(({ id, value, isrequired }) => [
      `${id}Curb`,
      new FormControl(value || null, isrequired ? Validators.required : null),
    ]);
    return new FormGroup(Object.fromEntries(controls));
  }

  getControl(fieldId: number, form = this.curbsideForm): FormControl<string | null> {
    return form.controls[`${fieldId}Curb`];
  }

  async submit(): Promise<void> {
    if (!this.formIsValid(this.curbsideForm)) return;
    await this.saving.run(async () => {
      for (const field of this.updateValues()) await this.actions.setCustomField(field, this.basket!.id);
      await this.handleDismiss(true);
    });
  }

  /** All fields of the basket with the guest's answers. They are copies: what is not saved must not look saved. */
  updateValues(): OrderCustomField[] {
    const fields = this.basket?.customfields ?? [];
    return fields.map((field) => {
      const control = this.getControl(field.id);
      return new OrderCustomField(control ? { ...field, value: control.value } : field);
    });
  }

  /** Closes without saving. A brand that doesn't insist on curbside has the guest come in when answers are missing. */
  async dismissModal(): Promise<void> {
    const isIncomplete = this.basket?.customfields?.some(({ value }) => !value);
    const comesIn = isIncomplete && !CoreEnvironment.stronglySuggestCurbside;
    if (comesIn && !(await this.saving.run(() => this.actions.makePickup()))) return;
    await this.handleDismiss(false);
  }

  handleDismiss(success: boolean): Promise<void> {
    return this.close(success);
  }
}
