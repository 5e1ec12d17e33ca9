import { Directive, input } from '@angular/core';
import { AbstractControl } from '@angular/forms';

/** Inputs of an error message at a field. */
@Directive()
export abstract class FormErrorBase {
  readonly control = input<AbstractControl | null>();
  /** The validation error that the message explains. */
  readonly key = input('required');
  /** The message's CSS class. */
  readonly style = input('invalid-feedback');

  /** Not computed, because a control's changes don't notify signals. */
  protected isShown(): boolean {
    const control = this.control();
    return !!control?.dirty && control.hasError(this.key());
  }
}
