import { FormControl } from '@angular/forms';
import { birthdayToSend, monthAndDay, monthDayRule, passwordRules } from './account-form.validators';

test.each([
  ['Demo123!', []],
  ['Demo 1234-', []],
  ['', ['required']],
  ['Demo12!', ['pattern', 'minlength']],
  ['demo1234!', ['pattern']],
  ['Demo12345', ['pattern']],
  ['Demo1234! ', ['pattern']],
  [`Demo1234!${'x'.repeat(17)}`, ['maxlength']],
])('the password "%s" has the errors %j', (password, broken) => {
  expect(Object.keys(new FormControl(password, passwordRules()).errors ?? {}).sort()).toEqual(broken.sort());
});

test.each([
  ['', null, true],
  ['05/17', '05/17/1904', true],
  ['02/29', '02/29/1904', true],
  ['04/31', null, false],
  ['13/01', null, false],
  ['5/17', null, false],
])('the birthday "%s" is sent as %s', (typed, sent, isValid) => {
  expect(birthdayToSend(typed)).toBe(sent);
  expect(new FormControl(typed, monthDayRule()).valid).toBe(isValid);
});

test.each([
  ['02/29/1904', '02/29'],
  ['1990-05-17', '05/17'],
  [null, ''],
])('the stored birthday %s is shown as "%s"', (stored, shown) => expect(monthAndDay(stored)).toBe(shown));
