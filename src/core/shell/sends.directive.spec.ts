/*
 * Tests the submit button in a page with one required field. The directive checks the form at each
 * click and cancels the click if the form is invalid, so the browser doesn't submit and `send`
 * isn't called.
 */
import { Component, NgZone } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { screenOf } from '../util/screen-fixture';
import { SendsDirective } from './sends.directive';

const send = vi.fn();

@Component({
  template: `
    <form [formGroup]="form" (ngSubmit)="send()">
      <input aria-label="City" formControlName="city" [attr.aria-invalid]="city.touched && city.invalid" />
      <button [sends]="form">Send</button>
    </form>
  `,
  imports: [ReactiveFormsModule, SendsDirective],
})
class PageComponent {
  protected readonly city = new FormControl('', Validators.required);
  protected readonly form = new FormGroup({ city: this.city });
  protected readonly send = send;
}

test('a click on an incomplete form focuses the wrong field; one right after the last letter submits the form', async () => {
  const fixture = TestBed.createComponent(PageComponent);
  // Outside the document, the field couldn't get the focus and the button couldn't submit the
  // form.
  document.body.append(fixture.nativeElement);
  const { control, settle, tap } = screenOf(fixture);
  const city = control<HTMLInputElement>('City');
  const button = control<HTMLButtonElement>('Send');
  await settle();
  // The button only looks disabled, so the click below still reaches the directive.
  expect(button.ariaDisabled).toBe('true');
  await tap('Send');
  expect(document.activeElement).toBe(city);
  expect(send).not.toHaveBeenCalled();

  // Click before the page is updated, as on a slow device.
  TestBed.inject(NgZone).run(() => {
    city.value = 'Dayton';
    city.dispatchEvent(new Event('input'));
    // The button still has `aria-disabled` from the empty form here. The click counts
    // nevertheless, because the directive checks the form itself, which is valid since the input
    // event.
    button.click();
  });
  expect(send).toHaveBeenCalledOnce();
  await settle();
  expect(button.ariaDisabled).toBeNull();
});
