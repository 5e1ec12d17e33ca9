import { Directive, input } from '@angular/core';
import { AbstractControl } from '@angular/forms';
import { formCheck } from './form-check';

/**
 * The button that sends a form: `<button class="btn" [sends]="form">`. While something is wrong it looks disabled, and a press or
 * Enter leads to the wrong field. It is never `disabled`: a busy device takes that back too late, and then the Enter right after
 * the last letter does nothing. With `null` there is nothing to check.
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
