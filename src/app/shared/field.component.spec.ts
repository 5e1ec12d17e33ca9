import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { screenOf } from '../../core/util/screen-fixture';
import { FieldComponent } from './field.component';
import { PasswordFieldComponent } from './password-field.component';

@Component({
  template: `
    <app-field
      label="City"
      [control]="city"
      [errors]="{ required: 'A city, please.', maxlength: 'Too long.', pattern: 'Letters only.' }"
    >
      <input [formControl]="city" />
    </app-field>
    <app-password-field [control]="password" [errors]="{ required: 'A password, please.' }" />
  `,
  imports: [FieldComponent, PasswordFieldComponent, ReactiveFormsModule],
})
class PageComponent {
  readonly city = new FormControl('', [Validators.required, Validators.maxLength(6), Validators.pattern(/^[a-z]*$/i)]);
  readonly password = new FormControl('', { nonNullable: true });
}

function setUp() {
  const fixture = TestBed.createComponent(PageComponent);
  const screen = screenOf(fixture);
  const [city, password] = screen.element.querySelectorAll('input');
  const type = async (text: string) => {
    city.value = text;
    city.dispatchEvent(new Event('input'));
    await screen.settle();
  };
  /** The field as a screen reader reads it. */
  const told = () => ({
    name: city.labels![0].textContent!.trim(),
    isRequired: city.ariaRequired,
    isWrong: city.ariaInvalid,
    why: document.getElementById(city.getAttribute('aria-describedby')!)!.textContent!.trim(),
  });
  return { ...screen, page: fixture.componentInstance, password, type, told };
}

test('shows the most important error after the guest has used the field', async () => {
  const { page, type, told, settle } = setUp();
  const city = { name: 'City', isRequired: 'true' };
  expect(told()).toEqual({ ...city, isWrong: 'false', why: '' });
  await type('Dayton 1');
  expect(told()).toEqual({ ...city, isWrong: 'true', why: 'Too long.' });
  await type('Dayton');
  expect(told()).toEqual({ ...city, isWrong: 'false', why: '' });
  await type('');
  expect(told().why).toBe('A city, please.');

  page.city.removeValidators(Validators.required);
  page.city.updateValueAndValidity();
  await settle();
  expect(told()).toEqual({ name: 'City', isRequired: 'false', isWrong: 'false', why: '' });
});

test('Enter in an invalid field announces the error each time', async () => {
  const { element, settle, told, type } = setUp();
  const enter = async () => {
    element.querySelector('input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    await settle();
    return element.querySelector('[role="alert"] p');
  };
  const first = await enter();
  expect(first?.textContent).toBe('A city, please.');
  const second = await enter();
  expect(second?.textContent).toBe('A city, please.');
  expect(second).not.toBe(first);

  await type('Dayton');
  expect(told().why).toBe('');
  expect(await enter()).toBeNull();
});

test('shows the password after a tap on the eye, and clears it when the guest leaves the page', async () => {
  const { page, password, tap, element, settle } = setUp();
  expect(password.type).toBe('password');
  await tap('Show password');
  expect(password.type).toBe('text');
  // Like a password manager that emits no `input` event.
  password.value = 'Demo1234!';
  password.dispatchEvent(new Event('change'));
  expect(page.password.value).toBe('Demo1234!');

  element.dispatchEvent(new CustomEvent('ionViewDidLeave'));
  await settle();
  expect(password).toMatchObject({ type: 'password', value: '' });
});
