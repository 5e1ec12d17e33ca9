/*
 * Checks how raw records become option groups, including the move of a hidden group's price, and
 * in which order nested options are searched.
 */
import { findOptionByProperty } from './menu-lookups';
import { OptionGroup } from './option-group.model';

const hidden = (cost: number) => ({ id: 9, description: 'Prep: Hidden', options: [{ id: 90, name: 'Grilled', cost }] });
/** A group as sent, with a string and a boolean in place of numbers. */
const record: object = {
  id: 1,
  description: 'Add Ons: pick: some',
  minselects: null,
  maxselects: '2',
  supportschoicequantities: true,
  options: [
    { id: 10, name: 'Cheese', cost: 0, basecalories: 80, maxcalories: null, modifiers: [hidden(1.5)] },
    { id: 11, name: 'Bacon', cost: 0.75, modifiers: [hidden(1)] },
  ],
};

test('an option gets the price of its hidden group, once, also in a copy', () => {
  const sent = structuredClone(record);
  const group = new OptionGroup(record);
  // The constructor must not write to its input: both tests build groups from the same `record`,
  // so a moved price would leak into the next one.
  expect(record).toEqual(sent);
  expect(group).toMatchObject({ description: 'Add Ons pick: some', minselects: 0, maxselects: 2 });
  expect(group.supportschoicequantities).toBe(1);

  const [cheese, bacon] = group.options;
  // Cheese costs 0, so it takes the 1.5 and leaves 0 behind. Bacon has its own 0.75, so its hidden
  // group keeps the 1.
  expect([cheese.cost, cheese.modifiers[0].options[0].cost]).toEqual([1.5, 0]);
  expect([bacon.cost, bacon.modifiers[0].options[0].cost]).toEqual([0.75, 1]);
  expect([group.isHidden(), cheese.modifiers[0].isHidden()]).toEqual([false, true]);
  expect(new OptionGroup(group)).toEqual(group);
});

test('nested options of the first group are found before the options of the second', () => {
  const groups = [record, { id: 2, options: [{ id: 20, name: 'Grilled' }] }].map((group) => new OptionGroup(group));
  // Option 90 is nested in Cheese of the first group, so a depth-first search meets it before
  // option 20, which has the same name.
  expect(findOptionByProperty('name', 'Grilled', groups)!.id).toBe(90);
  expect(findOptionByProperty('id', 20, groups)!.name).toBe('Grilled');
  expect(findOptionByProperty('id', 20, null)).toBeUndefined();
});
