import { Directive, input } from '@angular/core';
import { AbstractControl } from '@angular/forms';

/** Inputs of a message that stands at a field. */
@Directive()
export abstract class FormErrorBase {
  readonly control = input<AbstractControl | null>();
  /** The validation error that the message is about. */
  readonly key = input('required');
  /** Class of the message's box. */
  readonly style = input('invalid-feedback');

  /** Read anew each time: a control tells of its changes through no signal. */
  protected isShown(): boolean {
    const control = this.control();
    return !!control?.dirty && control.hasError(this.key());
  }
}
