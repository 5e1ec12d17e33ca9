import { applyRules } from './option-change';
import { Choice, errorsOf, GroupLimits, isFull } from './option-rules';

type Rules = Partial<GroupLimits> & { metadata?: { key: string; value: string }[] };

const REQUIRED: Rules = { mandatory: true, minselects: 1, maxselects: 1 };
const COUNTED: Rules = { supportschoicequantities: 1 };
const marked = (key: string, value: string, maxaggregatequantity: number): Rules => ({
  ...COUNTED,
  maxaggregatequantity,
  metadata: [{ key, value } as never],
});
const HALVES = marked('sides', 'half-whole', 2);
const SIDES = marked('sides', 'half-side', 2);
const SHARED = marked('distribute', 'auto', 5);

/** A group with these rules and no other limits. */
const groupOf = (rules: Rules) =>
  ({
    ...{ mandatory: false, minselects: 0, maxselects: 0, supportschoicequantities: 0 },
    ...{ minchoicequantity: 0, maxchoicequantity: 0, minaggregatequantity: 0, maxaggregatequantity: 0 },
    ...{ metadata: [], ...rules },
  }) as never as Parameters<typeof applyRules>[0];

/** Taps the options A, B and C: "B" toggles B, "B3" sets its quantity. Returns the result in the same format. */
function play(rules: Rules, steps: string): string {
  let choices: Choice[] = Array.from('ABC', () => ({ selected: false, quantity: 0 }));
  for (const [name, quantity] of steps.split(' ')) {
    const place = 'ABC'.indexOf(name);
    const before = choices[place];
    choices[place] = quantity ? { ...before, quantity: Number(quantity) } : { ...before, selected: !before.selected };
    choices = applyRules(groupOf(rules), choices, place, before);
  }
  const chosen = [...'ABC'].map((name, place) => (choices[place].selected ? `${name}${choices[place].quantity}` : ''));
  return chosen.filter(Boolean).join(' ');
}

test.each<[string, Rules, string, string]>([
  ['one required: the next replaces it', REQUIRED, 'A B', 'B1'],
  ['one required: it stays', REQUIRED, 'A A', 'A1'],
  ['required without numbers: one', { mandatory: true }, 'A B', 'B1'],
  ['required, two or three', { mandatory: true, minselects: 2, maxselects: 3 }, 'A B', 'A1 B1'],
  ['one or none: and back in one tap', { maxselects: 1 }, 'A B A', 'A1'],
  ['one or none: off', { maxselects: 1 }, 'A A', ''],
  ['up to two: no third', { maxselects: 2 }, 'A B C', 'A1 B1'],
  ['any', {}, 'A B C B', 'A1 C1'],

  ['quantities choose and clear', COUNTED, 'A2 B A0', 'B1'],
  ['too many of one', { ...COUNTED, maxchoicequantity: 2 }, 'A2 A3', 'A2'],
  ['too many in all', { ...COUNTED, maxaggregatequantity: 3 }, 'A2 B2 B C', 'A2 B1'],
  ['too many different ones', { ...COUNTED, maxselects: 2 }, 'A B2 C', 'A1 B2'],
  ['at least two of one: the first tap takes them', { ...COUNTED, minchoicequantity: 2 }, 'A B1 C C3', 'A2 B2 C3'],
  ['at least two of one: one less is none', { ...COUNTED, minchoicequantity: 2 }, 'A A3 A2 B B1', 'A2'],

  ['a whole side', HALVES, 'A', 'A2'],
  ['half and half', HALVES, 'A B', 'A1 B1'],
  ['no thirds', HALVES, 'A B C', 'A1 B1'],
  ['whole again', HALVES, 'A B A', 'B2'],
  ['a side in each half', SIDES, 'A B', 'A1 B1'],
  ['one side made whole', SIDES, 'A B B2', 'B2'],
  ['a lone side stays whole', SIDES, 'A A1', 'A2'],
  ['a third side is refused, and taken once there is room', SIDES, 'A B C A C', 'B1 C1'],
  ['shared out between two', SHARED, 'A B', 'A3 B2'],
  ['shared out between three', SHARED, 'A B C', 'A2 B2 C1'],
  ['nothing to share out', { ...SHARED, maxaggregatequantity: 0 }, 'A B', 'A1 B1'],
])('%s', (_name, rules, steps, expected) => {
  expect(play(rules, steps)).toBe(expected);
});

test.each<[Rules, number[], object | null]>([
  [REQUIRED, [0, 0], { noSelection: true }],
  [REQUIRED, [1, 0], null],
  [{ minselects: 2, maxselects: 3 }, [1, 0], { minSelects: true }],
  [{ minselects: 1, maxselects: 1 }, [1, 1], { maxSelects: true }],
  [{ maxselects: 1 }, [1, 1], null],
  [
    { ...COUNTED, minselects: 1, maxchoicequantity: 2, maxaggregatequantity: 2 },
    [3, 0],
    { maxChoiceQuantity: true, maxAggregateQuantity: true },
  ],
  [
    { ...COUNTED, minselects: 1, minchoicequantity: 2, minaggregatequantity: 4 },
    [1, 2],
    { minChoiceQuantity: true, minAggregateQuantity: true },
  ],
])('%j with the quantities %j has the errors %j', (rules, quantities, errors) => {
  const choices = quantities.map((quantity) => ({ selected: quantity > 0, quantity }));
  expect(errorsOf(groupOf(rules), choices)).toEqual(errors);
});

test('a group is full at its maximum, unless a new choice replaces the old one', () => {
  const choices = [{ selected: true, quantity: 1 }];
  expect([REQUIRED, { maxselects: 1 }, {}].map((rules) => isFull(groupOf(rules), choices))).toEqual([
    false,
    false,
    false,
  ]);
  expect(isFull(groupOf({ maxselects: 2 }), [...choices, ...choices])).toBe(true);
});
