/*
 * Runs the address pattern and the validators on bare controls and compares the whole result,
 * either null or an error object. Only the last test builds a group, because a validator that
 * compares two fields does nothing until its control has a parent.
 */
import { FormControl, FormGroup } from '@angular/forms';
import {
  EMAIL_PATTERN,
  emailDomainValidator,
  matchFieldValidator,
  strictInvalidCharValidator,
} from './form.validators';

// Spaces at both ends pass, but the ending must be complete: `community` begins with `com` and is
// still refused.
test.each([
  ['ann@example.com', true],
  ['  ann.b+c@mail.example-shop.US ', true],
  ['ann@example.us', true],
  ['ann..b@example.com', false],
  ['.ann@example.com', false],
  ['ann@-example.com', false],
  ['Ann@Example.Com', true],
  ['ann@example.community', false],
  ['ann@example', false],
])('EMAIL_PATTERN on "%s": %s', (address, expected) => expect(EMAIL_PATTERN.test(address)).toBe(expected));

// `no address` gives null because `Validators.email` already refuses it, so the domain isn't
// judged. `ann@example` passes that check and fails here.
test.each([
  ['', null],
  ['ann@example.US', null],
  ['ann@example.io', null],
  ['ann@example.Com', null],
  ['ann@example.comm', { emailDomain: true }],
  ['ann@example', { emailDomain: true }],
  ['no address', null],
])('the domain of "%s" gives %o', (address, expected) =>
  expect(emailDomainValidator()(new FormControl(address))).toEqual(expected),
);

test.each([
  ['', null],
  ['ann+b_c-d!#$*?@example.com', null],
  ['ann b@example.com', { invalidChar: true }],
  ['ann@b@example.com', { invalidChar: true }],
  ['ann”@example.com', { invalidChar: true }],
  ['ann\\b@example.com', { invalidChar: true }],
  ['＜ann@example.com', { invalidChar: true }],
])('the characters of "%s" give %o', (address, expected) =>
  expect(strictInvalidCharValidator()(new FormControl(address))).toEqual(expected),
);

test('compares a repeated password again when the first one changes', () => {
  const [password, repeated] = [new FormControl('One1'), new FormControl('One1', matchFieldValidator('password'))];
  new FormGroup({ password, repeated }).updateValueAndValidity();
  // The validator returned early when the control was created, before it had a parent. This run
  // finds `password` and subscribes to it. Without it, `setValue` below would not reach
  // `repeated`.
  repeated.updateValueAndValidity();
  expect(repeated.errors).toBeNull();
  password.setValue('Two2');
  expect(repeated.errors).toEqual({ matchField: true });
});
