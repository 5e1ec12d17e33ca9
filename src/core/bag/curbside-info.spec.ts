/*
 * Tests the form for the car's details against a facade with stubbed requests. `openForm` puts a
 * basket into the state, creates the component and records what is sent, so the tests can compare
 * saved values, closing and the stored basket.
 */
import { TestBed } from '@angular/core/testing';
import { basketAt, facadeWith, offline } from '../facade/facade-fixture';
import { Basket } from '../models/basket.model';
import { OrderCustomField } from '../models/custom-field.model';
import { AppStateActionType as Type } from '../state/app-state';
import { CoreCurbsideInfoComponent } from './core-curbside-info.component';

/**
 * Two fields belong to the car and the third doesn't, so it gets no control but is still sent on
 * saving.
 */
const FIELDS = [
  { id: 1, label: 'Car colour', isrequired: true, scope: 'curbsidepickupordersonly', value: null },
  { id: 2, label: 'Plate', isrequired: false, scope: 'curbside', value: '' },
  { id: 3, label: 'timewanted', isrequired: false, scope: 'allorders', value: '18:00' },
];

/**
 * `answer` is what each stubbed save returns: a basket for success, or a failure.
 */
function openForm(answer: unknown) {
  const saved: unknown[] = [];
  const updateCustomField = ({ id, value }: OrderCustomField) => {
    saved.push([id, value]);
    return answer;
  };
  const { dispatch, now } = facadeWith({ updateCustomField, getBasket: (basket: Basket) => basket });
  // Must come before the component is created, because the form reads the basket only once, at
  // construction.
  dispatch(Type.SET_BASKET, basketAt(102, { customfields: FIELDS }));
  const form = TestBed.createComponent(CoreCurbsideInfoComponent).componentInstance;
  const closed = vi.spyOn(form, 'handleDismiss');
  return { form, saved, closed, fields: () => now().basket!.customfields };
}

test('asks for the car’s details, then saves all fields and closes', async () => {
  const { form, saved, closed } = openForm(basketAt(102));
  expect(form.fields.map(({ label }) => label)).toEqual(['Car colour', 'Plate']);
  // The required colour is still `null`, so this submit stops at validation, marks the control as
  // dirty and sends nothing.
  await form.submit();
  expect(form.getControl(1).dirty).toBe(true);
  expect(saved).toEqual([]);

  form.getControl(1).setValue('Blue');
  await form.submit();
  // The plate changes from an empty text to `null`, because `createForm` turns empty values into
  // `null`. Field 3 has no control and keeps 18:00.
  expect(saved).toEqual([[1, 'Blue'], [2, null], [3, '18:00']]); // prettier-ignore
  expect(closed).toHaveBeenCalledWith(true);
});

test('stays open after a failure, and the basket is unchanged', async () => {
  const { form, closed, fields } = openForm(offline());
  form.getControl(1).setValue('Blue');
  await form.submit();
  expect(closed).not.toHaveBeenCalled();
  expect(form.saving.failure()).toBeTruthy();
  expect(form.saving.isRunning()).toBe(false);
  // The input went into copies of the fields, so 'Blue' must not show up in the stored basket.
  expect(fields()).toEqual(FIELDS);
});
