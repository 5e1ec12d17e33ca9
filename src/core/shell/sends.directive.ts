import { Directive, input } from '@angular/core';
import { AbstractControl } from '@angular/forms';
import { formCheck } from './form-check';

/**
 * The button that submits a form: `<button class="btn" [sends]="form">`. If the form has errors, the button looks
 * disabled, and a click or Enter focuses the wrong field. It is never `disabled`, because a slow device would enable it
 * too late: Enter right after the last letter would do nothing. `null` means no check.
 */
@Directive({
  selector: 'button[sends]',
  host: { '[attr.aria-disabled]': 'sends()?.invalid || null', '(click)': 'check($event)' },
})
export class SendsDirective {
  readonly sends = input.required<AbstractControl | null>();
  private readonly isReady = formCheck();

  protected check(press: Event): void {
    const form = this.sends();
    if (form && !this.isReady(form)) press.preventDefault();
  }
}
