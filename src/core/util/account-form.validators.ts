import { ValidatorFn, Validators } from '@angular/forms';
import { dayjs } from './date';

/** A capital, a small letter, a digit and one of these signs, eight characters in all, and no blank at either end. */
const PASSWORD = /^(?=.*[A-Z])(?=.*[a-z])(?=.*\d)(?=.*[#?!@$%^&*-])\S.{6,}\S$/;
/** A leap year: everybody has a birthday in it. */
const ANY_YEAR = '1904';

/** For a password that is being chosen. Its errors: `required`, `pattern` (too short as well), `minlength`, `maxlength`. */
export function passwordRules(): ValidatorFn[] {
  return [Validators.required, Validators.pattern(PASSWORD), Validators.minLength(8), Validators.maxLength(25)];
}

/** For a birthday without its year, "05/17". What is no day gives `dateInvalid`; the field may stay empty. */
export function monthDayRule(): ValidatorFn {
  return ({ value }) => (!value || birthdayToSend(value) ? null : { dateInvalid: true });
}

/** "05/17" as the platform keeps it, "05/17/1904"; null for an empty field and for what is no day. */
export function birthdayToSend(typed: string | null | undefined): string | null {
  const [, month, day] = /^(\d\d)\D(\d\d)$/.exec(typed ?? '') ?? [];
  const date = `${month}/${day}/${ANY_YEAR}`;
  return dayjs(date, 'MM/DD/YYYY', true).isValid() ? date : null;
}

/** "05/17" of a stored birthday, which may also begin with its year; empty when there is none. */
export function monthAndDay(stored: string | null | undefined): string {
  const [, month, day] = /^(?:\d{4}-)?(\d\d)\D(\d\d)/.exec(stored ?? '') ?? [];
  return month ? `${month}/${day}` : '';
}
