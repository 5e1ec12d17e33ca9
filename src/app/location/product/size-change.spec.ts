import { ModifierFormValue } from '../../../core/product/product-form-groups';
import { carryChoices } from './size-change';

const group = (names: string[], chosen?: string) =>
  ({
    description: 'Nuggets',
    maxselects: 1,
    options: names.map((name) => ({ name, selected: name === chosen, quantity: +(name === chosen), modifiers: [] })),
  }) as unknown as ModifierFormValue;

test.each([
  ['the same name', ['6 Piece', '10 Piece'], '10 Piece', ['6 Piece', '10 Piece', '20 Piece'], '10 Piece'],
  ['a name with another number', ['Cola 16 oz', 'Tea 16 oz'], 'Tea 16 oz', ['Cola 24 oz', 'Tea 24 oz'], 'Tea 24 oz'],
  ['a name with another sign', ['Cola®', 'Tea'], 'Cola®', ['Tea', 'Cola'], 'Cola'],
])('a new size keeps the option with %s', (_, before, chosen, after, kept) => {
  const [{ options }] = carryChoices([group(before, chosen)], [group(after, after[0])]);
  expect(after.filter((_, index) => options[index].selected)).toEqual([kept]);
});
