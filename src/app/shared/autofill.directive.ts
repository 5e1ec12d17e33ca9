import { Directive, ElementRef, inject } from '@angular/core';
import { NgControl } from '@angular/forms';

/**
 * Updates the control after a `change` event, because some password managers emit no `input` event:
 * https://github.com/trimox/angular-mdc-web/issues/1724
 */
@Directive({ selector: 'input[appAutofill]', host: { '(change)': 'updateControl()' } })
export class AutofillDirective {
  private readonly field = inject(NgControl, { self: true });
  private readonly input = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected updateControl(): void {
    const { control } = this.field;
    if (!control || control.value === this.input.value) return;
    control.setValue(this.input.value);
    control.markAsDirty();
  }
}
