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

/** Asks for the details of the guest's car. Closes with `true` after they are saved. */
@Directive()
export abstract class CurbsideInfoBase {
  private readonly actions = inject(AppStateActions);
  private readonly formIsValid = formCheck();
  private readonly close = modalCloser();

  readonly basket = inject(AppStateSelectors).now().basket;
  readonly fields = this.basket?.customfields?.filter(isCurbsideField) ?? [];
  readonly saving = new Saving();
  private form?: ReturnType<typeof this.createForm>;

  /** Created on first access, because a brand's `createForm` may use its own fields. */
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

  /** Returns copies of all fields with the guest's input. Until it is saved, the basket must not contain it. */
  updateValues(): OrderCustomField[] {
    const fields = this.basket?.customfields ?? [];
    return fields.map((field) => {
      const control = this.getControl(field.id);
      return new OrderCustomField(control ? { ...field, value: control.value } : field);
    });
  }

  /** Closes without saving. If a field is empty, first changes the order to pickup, unless the brand keeps curbside. */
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
