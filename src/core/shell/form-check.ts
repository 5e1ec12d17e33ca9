import { afterNextRender, ElementRef, inject, Injector } from '@angular/core';
import { AbstractControl } from '@angular/forms';

/**
 * Creates a check for a form before it is sent: `private readonly isReady = formCheck()` in its component, then `if
 * (!this.isReady(this.form)) return;`. If there are errors, all fields show them, and the first wrong field gets the
 * focus. In a button's directive, it searches this field in the button's form.
 */
export function formCheck() {
  const injector = inject(Injector);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const focusWrongField = () =>
    (host.closest('form') ?? host).querySelector<HTMLElement>('[aria-invalid="true"]')?.focus();
  return (form: AbstractControl): boolean => {
    if (form.valid) return true;
    form.markAllAsDirty();
    form.markAllAsTouched();
    afterNextRender(focusWrongField, { injector });
    return false;
  };
}
