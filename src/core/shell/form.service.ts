import { Injectable } from '@angular/core';
import { FormGroup } from '@angular/forms';

@Injectable({ providedIn: 'root' })
export class FormService {
  /** Makes every field of a form show what is wrong with it. Without `emitEvent` nobody who listens is told. */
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
