import { AbstractControl, ValidationErrors, ValidatorFn, Validators } from '@angular/forms';

const DOMAIN =
  '([A-Za-z0-9]+(-+[A-Za-z0-9]+)*\\.)+' +
  '([A-Z]{2}|com|org|net|gov|mil|biz|info|mobi|name|aero|jobs|museum|edu|me|co|us|corp)\\s*$';
const ATOM = "[\\w!#$%&'*+/=?^`{|}~-]+";

/** An address with a common ending: two capitals, or one of the list as it stands. */
export const EMAIL_PATTERN = new RegExp(`^\\s*${ATOM}(\\.${ATOM})*@${DOMAIN}`);

/** Looks only at the ending. */
export const EMAIL_DOMAIN_PATTERN = new RegExp(`^.*@${DOMAIN}`);

const MARKUP = /[<>＜＞«»]/;
const UNUSUAL = /[%^&()=~`/\\|'”;:,[\]{}" ]|@.*@/;

/** Refuses addresses that are well formed but end unusually, mostly by a slip of the finger. */
export function emailDomainValidator(): ValidatorFn {
  return (control) => {
    const isJudged = !control.value || Validators.email(control) || EMAIL_DOMAIN_PATTERN.test(control.value);
    return isJudged ? null : { emailDomain: true };
  };
}

/** Refuses what could be markup. */
export function invalidCharValidator(): ValidatorFn {
  return ({ value }: AbstractControl) => (value && MARKUP.test(value) ? { invalidChar: true } : null);
}

/** Refuses, beside markup, blanks and characters that no usual e-mail address holds. */
export function strictInvalidCharValidator(): ValidatorFn {
  return ({ value }: AbstractControl) =>
    value && (MARKUP.test(value) || UNUSUAL.test(value)) ? { invalidChar: true } : null;
}

/** Refuses what differs from another field of the same form, whichever of the two was changed last. */
export function matchFieldValidator(otherName: string): ValidatorFn {
  return comparedWith(otherName, (value, other) => (value === other ? null : { matchField: true }));
}

/** The opposite: refuses what equals the other field, such as a new password that is the old one. */
export function noMatchFieldValidator(otherName: string): ValidatorFn {
  return comparedWith(otherName, (value, other) => (value === other ? { noMatchField: true } : null));
}

/** A validator for one field: it keeps the other one that it has found. */
function comparedWith(otherName: string, compare: (value: unknown, other: unknown) => ValidationErrors | null) {
  let other: AbstractControl | null = null;
  return (control: AbstractControl) => {
    // While the form is being built, the field stands alone.
    if (!control.parent) return null;
    if (!other) {
      other = control.parent.get(otherName);
      if (!other) throw new Error('matchFieldValidator(): other control is not found in parent group');
      other.valueChanges.subscribe(() => control.updateValueAndValidity());
    }
    return compare(control.value, other.value);
  };
}
