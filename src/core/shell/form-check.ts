import { afterNextRender, ElementRef, inject, Injector } from '@angular/core';
import { AbstractControl } from '@angular/forms';

/**
 * Looks at a form before it is sent: `private readonly isReady = formCheck()` in the component around it, then
 * `if (!this.isReady(this.form)) return;`. Otherwise each field says what is wrong with it, and the first wrong one gets the
 * focus, so that it is in view. A button looks at its own form.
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
