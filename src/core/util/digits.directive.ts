import { Directive, ElementRef, computed, inject, input } from '@angular/core';
import { NgControl } from '@angular/forms';
import { keepCaret } from './keep-caret';
import { PhoneFormatter } from './phone-formatter.service';

const KINDS = {
  phone: { type: 'tel', inputmode: 'tel', autocomplete: 'tel-national' },
  zip: { type: 'text', inputmode: 'numeric', autocomplete: 'postal-code' },
};

/** Formats a phone number or ZIP code while the guest types: `<input digits="zip" … />`. */
@Directive({
  selector: 'input[digits]',
  host: {
    '[type]': 'kind().type',
    '[attr.inputmode]': 'kind().inputmode',
    '[attr.autocomplete]': 'kind().autocomplete',
    '(input)': 'format()',
    // Also formats a value that was filled in without an `input` event.
    '(change)': 'format()',
  },
})
export class DigitsDirective {
  readonly digits = input.required<keyof typeof KINDS>();

  protected readonly kind = computed(() => KINDS[this.digits()]);
  private readonly phones = inject(PhoneFormatter);
  private readonly field = inject(NgControl, { self: true });
  private readonly element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected format(): void {
    const { value: typed } = this.element;
    const text = this.digits() === 'zip' ? typed.replace(/\D/g, '').slice(0, 5) : (this.phones.format(typed) ?? '');
    if (text === typed && text === this.field.value) return;
    keepCaret(this.element, () => this.field.control?.setValue(text));
    this.field.control?.markAsDirty();
  }
}
