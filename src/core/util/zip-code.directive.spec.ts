/*
 * Tests the directive inside a real reactive form, because it has to keep the visible field and
 * the form control equal. `open` renders the form, and `type` replaces the whole text and sends
 * the input event, as a browser does after a key press. Formatting happens during that event, so
 * the tests read the results at once.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { ZipCodeDirective } from './zip-code.directive';

@Component({
  template: '<input zip-code [countries]="countries()" [formControl]="zip" />',
  imports: [ReactiveFormsModule, ZipCodeDirective],
})
class Form {
  zip = new FormControl('');
  countries = signal<string[]>([]);
}

async function open(countries: string[] = []) {
  const fixture = TestBed.createComponent(Form);
  fixture.componentInstance.countries.set(countries);
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  const type = (text: string) => {
    field.value = text;
    field.dispatchEvent(new Event('input'));
  };
  return { field, type, zip: fixture.componentInstance.zip };
}

test.each([
  ['45402-1234', '45402'],
  ['k1a0b1', 'K1A-0B1'],
  ['k1a 0b1', 'K1A-0B1'],
])('formats "%s" as %s, in the field and the form', async (typed, expected) => {
  const { field, type, zip } = await open();
  type(typed);
  expect([field.value, zip.value]).toEqual([expected, expected]);
});

test('doesn’t add the hyphen again while it is deleted', async () => {
  const { field, type } = await open();
  type('K1A');
  expect(field.value).toBe('K1A-');
  // The field held "K1A-", so these three characters are shorter than before and count as a
  // deletion.
  type('K1A');
  expect(field.value).toBe('K1A');
});

test('accepts only the codes of the given countries', async () => {
  const { type, zip } = await open(['us']);
  // This becomes "K1A-0B1", which has no five digits in a row.
  type('K1A 0B1');
  expect(zip.errors).toEqual({ pattern: true });
  type('45402');
  expect(zip.errors).toBeNull();
});
