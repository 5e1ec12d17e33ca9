import { AbstractControl, ValidationErrors, ValidatorFn, Validators } from '@angular/forms';

const DOMAIN =
  '([A-Za-z0-9]+(-+[A-Za-z0-9]+)*\\.)+' +
  '([a-z]{2}|com|org|net|gov|mil|biz|info|mobi|name|aero|jobs|museum|edu|corp)\\s*$';
const ATOM = "[\\w!#$%&'*+/=?^`{|}~-]+";

/** An e-mail address whose ending is listed in `DOMAIN` or has two letters, in any case. */
export const EMAIL_PATTERN = new RegExp(`^\\s*${ATOM}(\\.${ATOM})*@${DOMAIN}`, 'i');

/** Checks only the part after the `@`. */
export const EMAIL_DOMAIN_PATTERN = new RegExp(`^.*@${DOMAIN}`, 'i');

const MARKUP = /[<>＜＞«»]/;
const UNUSUAL = /[%^&()=~`/\\|'”;:,[\]{}" ]|@.*@/;

/** Refuses valid addresses with an unusual ending, which is mostly a typing error. */
export function emailDomainValidator(): ValidatorFn {
  return (control) => {
    const isJudged = !control.value || Validators.email(control) || EMAIL_DOMAIN_PATTERN.test(control.value);
    return isJudged ? null : { emailDomain: true };
  };
}

/** Refuses characters of markup. */
export function invalidCharValidator(): ValidatorFn {
  return ({ value }: AbstractControl) => (value && MARKUP.test(value) ? { invalidChar: true } : null);
}

/** Refuses characters of markup, spaces, a second `@` and characters that are unusual in e-mail addresses. */
export function strictInvalidCharValidator(): ValidatorFn {
  return ({ value }: AbstractControl) =>
    value && (MARKUP.test(value) || UNUSUAL.test(value)) ? { invalidChar: true } : null;
}

/** Requires the same value as another field. Checks again when either field changes. */
export function matchFieldValidator(otherName: string): ValidatorFn {
  return comparedWith(otherName, (value, other) => (value === other ? null : { matchField: true }));
}

/** Requires a different value from another field, for example for a new password. */
export function noMatchFieldValidator(otherName: string): ValidatorFn {
  return comparedWith(otherName, (value, other) => (value === other ? { noMatchField: true } : null));
}

/** Creates a validator for only one field, because it stores the other field. */
function comparedWith(otherName: string, compare: (value: unknown, other: unknown) => ValidationErrors | null) {
  let other: AbstractControl | null = null;
  return (control: AbstractControl) => {
    // While the form is being created, the field has no parent.
    if (!control.parent) return null;
    if (!other) {
      other = control.parent.get(otherName);
      if (!other) throw new Error('matchFieldValidator(): other control is not found in parent group');
      other.valueChanges.subscribe(() => control.updateValueAndValidity());
    }
    return compare(control.value, other.value);
  };
}
