/*
 * Renders two messages for one form and compares which are visible before and after
 * `FormService.dirtyForm`, with the form's events switched off.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { FormErrorComponent } from './form-error.component';
import { FormService } from './form.service';

test('after `dirtyForm`, a field shows only the message for its error', () => {
  const form = new FormGroup({
    name: new FormControl('', Validators.required),
    phone: new FormControl('', [Validators.required, Validators.pattern(/\d+/)]),
  });
  // An empty phone has the error `required` but not `pattern`, because `Validators.pattern`
  // accepts an empty value. Its message must therefore stay hidden.
  const messages = [
    { control: form.controls.name, key: 'required' },
    { control: form.controls.phone, key: 'pattern' },
  ].map((inputs) => {
    const fixture = TestBed.createComponent(FormErrorComponent);
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    return fixture;
  });
  const shown = () =>
    messages.map((fixture) => {
      // Marked by hand, because no signal tells the view that the control has changed.
      fixture.changeDetectorRef.markForCheck();
      fixture.detectChanges();
      return !!fixture.nativeElement.querySelector('.invalid-feedback');
    });
  const told = vi.fn();
  form.controls.name.statusChanges.subscribe(told);

  expect(shown()).toEqual([false, false]);
  TestBed.inject(FormService).dirtyForm(form, false);
  expect(shown()).toEqual([true, false]);
  expect(told).not.toHaveBeenCalled();
});
