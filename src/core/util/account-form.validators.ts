import { ValidatorFn, Validators } from '@angular/forms';
import { dayjs } from './date';

/**
 * At least 8 characters, with an upper-case and a lower-case letter, a digit and one of these signs. No space at either
 * end.
 */
const PASSWORD = /^(?=.*[A-Z])(?=.*[a-z])(?=.*\d)(?=.*[#?!@$%^&*-])\S.{6,}\S$/;
/** A leap year, so that February 29 is valid. */
const ANY_YEAR = '1904';

/** Rules for a new password. Their errors: `required`, `pattern` (also if too short), `minlength`, `maxlength`. */
export function passwordRules(): ValidatorFn[] {
  return [Validators.required, Validators.pattern(PASSWORD), Validators.minLength(8), Validators.maxLength(25)];
}

/** Rule for a birthday without a year, such as "05/17". The error is `dateInvalid`. The field may be empty. */
export function monthDayRule(): ValidatorFn {
  return ({ value }) => (!value || birthdayToSend(value) ? null : { dateInvalid: true });
}

/** Converts "05/17" to the platform's format "05/17/1904"; `null` if it is empty or invalid. */
export function birthdayToSend(typed: string | null | undefined): string | null {
  const [, month, day] = /^(\d\d)\D(\d\d)$/.exec(typed ?? '') ?? [];
  const date = `${month}/${day}/${ANY_YEAR}`;
  return dayjs(date, 'MM/DD/YYYY', true).isValid() ? date : null;
}

/** Returns "05/17" from a stored birthday, which may begin with its year; "" if there is none. */
export function monthAndDay(stored: string | null | undefined): string {
  const [, month, day] = /^(?:\d{4}-)?(\d\d)\D(\d\d)/.exec(stored ?? '') ?? [];
  return month ? `${month}/${day}` : '';
}
