import { Injectable } from '@angular/core';
import { FormGroup } from '@angular/forms';

@Injectable({ providedIn: 'root' })
export class FormService {
  /** Makes the fields of a form show their errors. If `emitEvent` is `false`, subscribers aren't notified. */
  dirtyForm(form: FormGroup, emitEvent = true): void {
    form.markAsDirty({ emitEvent });
    for (const control of Object.values(form.controls)) {
      control.setErrors(null, { emitEvent });
      control.markAsDirty({ emitEvent });
      control.updateValueAndValidity({ emitEvent });
    }
    form.updateValueAndValidity({ emitEvent });
  }
}
