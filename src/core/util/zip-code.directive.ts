import { Directive, ElementRef, OnInit, inject, input } from '@angular/core';
import { AbstractControl, NG_VALIDATORS, ValidationErrors, Validator } from '@angular/forms';

const PATTERNS: Record<string, RegExp | undefined> = {
  us: /\d{5}/,
  ca: /[a-z]\d[a-z][ -]?\d[a-z]\d/i,
};

/** Formats postal codes of the United States ("45402") and Canada ("K1A-0B1") while the guest types. */
@Directive({
  selector: '[zip-code]',
  host: { '(input)': 'format($any($event.target))' },
  providers: [{ provide: NG_VALIDATORS, useExisting: ZipCodeDirective, multi: true }],
})
export class ZipCodeDirective implements OnInit, Validator {
  /** The accepted countries, "us" or "ca"; empty for all. */
  readonly countries = input<string[]>([]);

  private readonly element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private previous = '';

  ngOnInit() {
    this.format(this.element);
  }

  validate({ value }: AbstractControl): ValidationErrors | null {
    const countries = this.countries();
    const isValid = !countries.length || countries.some((country) => PATTERNS[country]?.test(value ?? ''));
    return isValid ? null : { pattern: true };
  }

  protected format(field: HTMLInputElement) {
    const typed = field.value;
    this.previous = this.codeOf(typed).toUpperCase();
    if (this.previous === typed) return;
    field.value = this.previous;
    // Otherwise the form would keep the unformatted text.
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }

  private codeOf(typed: string): string {
    const code = typed.replace(/[^a-z\d]/gi, '');
    if (code.length < 3 || !/[a-z]/i.test(code)) return code.slice(0, 5);
    // Don't add the hyphen again while the guest deletes it.
    const isDeleting = typed.length === 3 && typed.length < this.previous.length;
    return isDeleting ? code : `${code.slice(0, 3)}-${code.slice(3)}`.slice(0, 7);
  }
}
