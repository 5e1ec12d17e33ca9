import { TestBed } from '@angular/core/testing';
import { OptionFormGroup } from '../../core/product/product-form-groups';
import { CustomQuantitySelectorComponent } from './custom-quantity-selector.component';

type Tap = '-' | 'number' | '+';

/** Taps a part of the stepper; tells every number and every call for the end, in order. */
function step(inputs: object, tap: Tap) {
  const fixture = TestBed.createComponent(CustomQuantitySelectorComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const told: (number | string)[] = [];
  fixture.componentInstance.valueChanged.subscribe(({ value }) => told.push(value));
  fixture.componentInstance.setZero.subscribe(() => told.push('end'));
  fixture.detectChanges();
  const parts = (fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>('button, input');
  parts[['-', 'number', '+'].indexOf(tap)].click();
  fixture.detectChanges();
  return { told, shown: Number((fixture.nativeElement as HTMLElement).querySelector('input')!.value) };
}

test.each<[string, object, Tap, (number | string)[], number]>([
  ['a line of the bag', { value: 2 }, '-', [1], 1],
  ['its last one is for the bag to take out', { value: 1 }, '-', [1, 'end'], 1],
  ['a line below its minimum', { value: 2, min: 2 }, '-', [1], 1],
  ['no more than 99', { value: 99, max: 150 }, '+', [], 99],
  ['no more than the maximum', { value: 4, max: 4 }, '+', [], 4],
  ['cutlery stops at its minimum', { value: 1, isUtensilSelector: true }, '-', [], 1],
  ['no deleting', { value: 2, min: 2, delete: false }, '-', [], 2],
])('%s', (_, inputs, sign, told, shown) => {
  expect(step(inputs, sign)).toEqual({ told, shown });
});

function option(quantity: number) {
  const facts = { id: 1, name: 'Bacon', minchoicequantity: 0 } as ConstructorParameters<typeof OptionFormGroup>[0];
  return new OptionFormGroup(facts, { selected: quantity > 0, quantity }, null, []);
}

test.each<[string, number, Tap, (number | string)[], number]>([
  ['one more', 1, '+', [2], 2],
  ['the last one goes with its choice', 1, '-', ['end', 0], 0],
  ['the first one by its number', 0, 'number', [1], 1],
  ['no more by its number', 1, 'number', [], 1],
  ['nothing to take from an option that is not chosen', 0, '-', [], 0],
])('bound to an option: %s', (_, quantity, sign, told, shown) => {
  const control = option(quantity);
  expect(step({ control, allowSetZero: true, allowPropagation: true }, sign)).toEqual({ told, shown });
  expect(control.value).toMatchObject({ quantity: shown, selected: shown > 0 });
});
