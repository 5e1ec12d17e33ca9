/*
 * Lets a guest type a card's expiration while the form holds bare digits. Input passes through
 * `read`, which formats the field and reports the digits, and values from the form arrive through
 * `writeValue`. The directive's `validate` refuses unfinished dates, while `notExpired`, which a
 * form adds by itself, judges complete ones.
 */
import { Directive, ElementRef, forwardRef, inject } from '@angular/core';
import {
  AbstractControl,
  ControlValueAccessor,
  NG_VALIDATORS,
  NG_VALUE_ACCESSOR,
  ValidationErrors,
} from '@angular/forms';
import { cardExpiry } from '../../../core/checkout/payment-accounts';
import { dayjs, nowAt } from '../../../core/util/date';

/** Refuses invalid and past months. A card is valid until the end of its month. */
export function notExpired({ value }: AbstractControl<string | null>): ValidationErrors | null {
  // Empty and unfinished values pass here, so they aren't reported as expired.
  if (value?.length !== 4) return null;
  const { expiryyear, expirymonth } = cardExpiry(value);
  if (!expiryyear) return { dateInvalid: true };
  // Compares whole months: in May 2025, `0525` becomes 2025-05-01 and passes, while `0425` is
  // over.
  const isOver = dayjs(`${expiryyear}-${String(expirymonth).padStart(2, '0')}-01`).isBefore(nowAt(), 'month');
  return isOver ? { dateExp: true } : null;
}

/** A field for a date such as "12/25". It adds the slash itself; the form's value has only the digits. */
@Directive({
  selector: 'input[expiration]',
  host: { inputmode: 'numeric', maxlength: '5', '(input)': 'read()', '(blur)': 'touched()' },
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ExpirationDirective), multi: true },
    { provide: NG_VALIDATORS, useExisting: forwardRef(() => ExpirationDirective), multi: true },
  ],
})
export class ExpirationDirective implements ControlValueAccessor {
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private changed: (digits: string) => void = () => undefined;
  protected touched: () => void = () => undefined;

  writeValue(digits: string | null): void {
    this.field.value = withSlash(digits ?? '');
  }

  registerOnChange(action: (digits: string) => void): void {
    this.changed = action;
  }

  registerOnTouched(action: () => void): void {
    this.touched = action;
  }

  validate({ value }: AbstractControl<string | null>): ValidationErrors | null {
    return value && value.length < 4 ? { mask: true } : null;
  }

  protected read(): void {
    const digits = this.field.value.replace(/\D/g, '').slice(0, 4);
    this.writeValue(digits);
    this.changed(digits);
  }
}

/**
 * `122` becomes `12/2`, but `12` stays as it is. With a slash after two digits, Backspace would
 * remove it and `read` would put it back.
 */
const withSlash = (digits: string) => (digits.length > 2 ? `${digits.slice(0, 2)}/${digits.slice(2)}` : digits);
