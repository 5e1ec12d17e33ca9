import { TestBed } from '@angular/core/testing';
import { OptionFormGroup } from '../../core/product/product-form-groups';
import { CustomQuantitySelectorComponent } from './custom-quantity-selector.component';

type Tap = '-' | 'number' | '+';

/** Taps a part of the selector. Returns its events (quantities, and "end" for `setZero`) and the shown quantity. */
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
  ['decreases the quantity', { value: 2 }, '-', [1], 1],
  ['lets the parent remove the last one', { value: 1 }, '-', [1, 'end'], 1],
  ['goes below the minimum', { value: 2, min: 2 }, '-', [1], 1],
  ['stops at 99', { value: 99, max: 150 }, '+', [], 99],
  ['stops at the maximum', { value: 4, max: 4 }, '+', [], 4],
  ['stops at the minimum of cutlery', { value: 1, isUtensilSelector: true }, '-', [], 1],
  ['stops at the minimum without `delete`', { value: 2, min: 2, delete: false }, '-', [], 2],
])('%s', (_, inputs, sign, told, shown) => {
  expect(step(inputs, sign)).toEqual({ told, shown });
});

function option(quantity: number) {
  const facts = { id: 1, name: 'Bacon', minchoicequantity: 0 } as ConstructorParameters<typeof OptionFormGroup>[0];
  return new OptionFormGroup(facts, { selected: quantity > 0, quantity }, null, []);
}

test.each<[string, number, Tap, (number | string)[], number]>([
  ['adds one', 1, '+', [2], 2],
  ['deselects the option with the last one', 1, '-', ['end', 0], 0],
  ['selects the option after a tap on the number', 0, 'number', [1], 1],
  ['ignores later taps on the number', 1, 'number', [], 1],
  ['removes nothing from an option that is not selected', 0, '-', [], 0],
])('bound to an option: %s', (_, quantity, sign, told, shown) => {
  const control = option(quantity);
  expect(step({ control, allowSetZero: true, allowPropagation: true }, sign)).toEqual({ told, shown });
  expect(control.value).toMatchObject({ quantity: shown, selected: shown > 0 });
});
