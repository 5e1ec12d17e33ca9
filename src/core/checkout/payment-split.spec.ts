import { toUSD } from '../util/number';
import { tilesToDeselect, PayingTile, paymentSplit } from './payment-split';

const tile = (type: string, balance?: number, isSelected = true): PayingTile => ({
  type,
  isSelected,
  giftCardData: balance === undefined ? null : { balance },
});
const card = tile('creditcard');
const till = tile('payinstore');
const gift = (balance: number) => tile('giftcard', balance);

test.each<[string, PayingTile[], number, number, [number, number][], boolean]>([
  ['one card', [card], 15.67, 2.32, [[15.67, 2.32]], false],
  ['payment in the restaurant', [tile('creditcard', undefined, false), till], 15.67, 0, [[15.67, 0]], false],
  ['a wallet', [tile('external')], 9.99, 1, [[9.99, 1]], false],
  [
    'a gift card and a card',
    [card, gift(12)],
    20,
    2,
    [
      [8, 0],
      [12, 2],
    ],
    false,
  ],
  [
    'two gift cards and a card, in odd cents',
    [gift(5.55), card, gift(1.1)],
    10.01,
    3,
    [
      [5.55, 1.9],
      [3.36, 0],
      [1.1, 1.1],
    ],
    false,
  ],
  [
    'the smaller gift card first',
    [gift(30), gift(5)],
    20,
    3,
    [
      [15, 0],
      [5, 3],
    ],
    true,
  ],
  [
    'gift cards that fit exactly',
    [gift(0.1), gift(0.2), card],
    0.3,
    0,
    [
      [0.1, 0],
      [0.2, 0],
    ],
    true,
  ],
  [
    'more gift cards than needed',
    [gift(20), gift(25)],
    20,
    0,
    [
      [20, 0],
      [0, 0],
    ],
    true,
  ],
  ['a gift card that is still being entered', [tile('giftcard'), card], 20, 0, [[20, 0]], false],
  ['nothing to pay', [card], 0, 0, [[0, 0]], false],
  ['nothing chosen', [tile('creditcard', undefined, false)], 20, 2, [], false],
])('splits the total: %s', (_, tiles, total, tip, expected, isCovered) => {
  const { covered, shares } = paymentSplit(tiles, total, tip);
  const paid = tiles.flatMap((entry) => shares.get(entry) ?? []);
  expect(paid.map(({ amount, tip }) => [amount, tip])).toEqual(expected);
  expect(covered).toBe(isCovered);
  if (paid.length) {
    expect(toUSD(paid.reduce((sum, { amount }) => sum + amount, 0))).toBe(total);
    expect(toUSD(paid.reduce((sum, share) => sum + share.tip, 0))).toBe(tip);
  }
});

const wallet = tile('external');
const [small, large, entered] = [gift(5), gift(30), tile('giftcard')];

test.each<[string, PayingTile, PayingTile[], PayingTile[], boolean?]>([
  ['payment in the restaurant excludes all others', till, [card, small, till], [card, small]],
  ['a wallet excludes all others', wallet, [small, wallet, till], [small, till]],
  ['a gift card replaces a wallet', small, [small, wallet], [wallet]],
  ['a card can be added to a gift card that is not enough', card, [card, small, entered, till], [till]],
  ['a card replaces gift cards that are enough', card, [card, tile('creditcard', undefined, false), large], [large]],
  [
    'a gift card that is enough replaces all but gift cards in use',
    large,
    [card, small, large, entered],
    [card, entered],
  ],
  ['restaurants without split payments accept only one payment', small, [small, card, entered], [card, entered], false],
])('%s', (_, chosen, tiles, expected, canSplit = true) => {
  expect(tilesToDeselect(chosen, tiles, 20, canSplit)).toEqual(expected);
});
