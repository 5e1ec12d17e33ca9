import { Choice } from './option-rules';

/** The smallest quantity that can be divided between two side dishes. */
const HALF_SIDES_STEP = 2;

const withQuantity = (quantity: number): Choice => ({ selected: quantity > 0, quantity });
const sumOf = (quantities: number[]) => quantities.reduce((sum, quantity) => sum + quantity, 0);
const indexesOfChosen = (choices: Choice[]) => [...choices.keys()].filter((index) => choices[index].selected);

/**
 * Divides a total evenly among the selected options. If there is a remainder, the first options get more, or with
 * `newest` the last ones, and `newest` gets the least. A share of 0 deselects an option.
 */
export function shareEvenly(total: number, choices: Choice[], newest: number | null): Choice[] {
  const chosen = indexesOfChosen(choices);
  const turns = newest === null ? chosen : [...chosen.filter((index) => index !== newest).reverse(), newest];
  const shares = evenShares(total, turns.length);
  return choices.map((choice, index) => (choice.selected ? withQuantity(shares[turns.indexOf(index)]) : choice));
}

function evenShares(total: number, count: number): number[] {
  const shares: number[] = [];
  for (let left = total; shares.length < count; left -= shares.at(-1)!) {
    shares.push(Math.round(left / (count - shares.length)));
  }
  return shares.sort((one, other) => other - one);
}

/**
 * Divides a total between the side dishes of a group. A single one gets all. A new one gets half of the largest one.
 * After a change of a quantity, another side dish gets the rest.
 */
export function shareSides(total: number, choices: Choice[], changed: number, hasNewQuantity: boolean): Choice[] {
  const sides = indexesOfChosen(choices);
  const others = sides.filter((index) => index !== changed);
  const quantities = choices.map(({ selected, quantity }) => (selected ? quantity : 0));
  const isNew = choices[changed].selected && !hasNewQuantity;

  let taker = others.find((index) => quantities[index] > 0);
  if (isNew) taker = largestWhole(quantities, others);
  if (sides.length === 1) [taker] = sides;

  if (isNew) quantities[changed] = taker === undefined ? total : Math.floor(quantities[taker] / 2);
  else quantities[changed] = Math.min(quantities[changed], total);
  if (taker !== undefined) quantities[taker] = Math.max(0, total - (sumOf(quantities) - quantities[taker]));
  return choices.map((choice, index) => (choice.selected ? withQuantity(quantities[index]) : choice));
}

function largestWhole(quantities: number[], indexes: number[]): number | undefined {
  const whole = indexes.filter((index) => quantities[index] >= HALF_SIDES_STEP);
  return whole.sort((one, other) => quantities[other] - quantities[one])[0];
}
