import { Directive, ElementRef, OnInit, inject, input } from '@angular/core';
import { AbstractControl, NG_VALIDATORS, ValidationErrors, Validator } from '@angular/forms';

const PATTERNS: Record<string, RegExp | undefined> = {
  us: /\d{5}/,
  ca: /[a-z]\d[a-z][ -]?\d[a-z]\d/i,
};

/** Writes postal codes of the United States ("45402") and Canada ("K1A-0B1") as they are typed. */
@Directive({
  selector: '[zip-code]',
  host: { '(input)': 'format($any($event.target))' },
  providers: [{ provide: NG_VALIDATORS, useExisting: ZipCodeDirective, multi: true }],
})
export class ZipCodeDirective implements OnInit, Validator {
  /** Whose codes are taken, "us" or "ca"; any code when empty. */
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
    const typed = field.value ?? '';
    this.previous = this.codeOf(typed).toUpperCase();
    if (this.previous === typed) return;
    field.value = this.previous;
    // The form has read what was typed; now it reads what is shown.
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }

  private codeOf(typed: string): string {
    const code = typed.replace(/[^a-z\d]/gi, '');
    if (code.length < 3 || !/[a-z]/i.test(code)) return code.slice(0, 5);
    // Deleted back to three characters: a new hyphen would stand in the way.
    const isDeleting = typed.length === 3 && typed.length < this.previous.length;
    return isDeleting ? code : `${code.slice(0, 3)}-${code.slice(3)}`.slice(0, 7);
  }
}
