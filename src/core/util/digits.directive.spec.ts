import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { DigitsDirective } from './digits.directive';

@Component({
  template: '<input digits="phone" [formControl]="phone" /><input digits="zip" [formControl]="zip" />',
  imports: [DigitsDirective, ReactiveFormsModule],
})
class Form {
  phone = new FormControl('');
  zip = new FormControl('');
}

async function open() {
  const fixture = TestBed.createComponent(Form);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const [phone, zip] = fixture.nativeElement.querySelectorAll('input') as HTMLInputElement[];
  return { phone, zip, form: fixture.componentInstance };
}

function put(field: HTMLInputElement, text: string, event = 'input') {
  field.value = text;
  field.dispatchEvent(new Event(event));
}

test.each(['input', 'change'])('formats pasted and autofilled digits after "%s"', async (event) => {
  const { phone, zip, form } = await open();
  put(phone, '+1 (937) 555-0142', event);
  put(zip, ' 45402-1234', event);
  expect([phone.value, zip.value]).toEqual(['(937) 555 0142', '45402']);
  expect([form.phone.value, form.zip.value]).toEqual(['(937) 555 0142', '45402']);
  expect([form.phone.dirty, form.zip.dirty]).toEqual([true, true]);
});

test('keeps the caret in place after a correction', async () => {
  const { phone } = await open();
  phone.focus();
  put(phone, '9375550142');
  expect(phone.selectionStart).toBe(14);
  // The second 5 is deleted, and typed again as 6.
  for (const [typed, caret, text, place] of [
    ['(937) 55 0142', 7, '(937) 550 142', 7],
    ['(937) 5650 142', 8, '(937) 565 0142', 8],
  ] as const) {
    phone.value = typed;
    phone.setSelectionRange(caret, caret);
    phone.dispatchEvent(new Event('input'));
    expect([phone.value, phone.selectionStart]).toEqual([text, place]);
  }
});
