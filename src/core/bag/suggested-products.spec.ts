/*
 * Checks which suggestions are kept, dropped or replaced, with products written as short names in
 * a string.
 */
import { Product } from '../models/product.model';
import { suggestedProducts } from './suggested-products';

const product = (name: string, now = true) => new Product({ name, availability: { always: false, now } });
const names = (list: Product[]) => list.map(({ name }) => name).join(' ');

// A leading `-` marks a sold-out product. The limit is an index, so 2 keeps positions 0, 1 and 2:
// three of the four products.
test.each([
  ['removes duplicates and sold-out products', 'a b a -c d', '', 9, 'a b d'],
  ['ends at the limit', 'a b c d', '', 2, 'a b c'],
  ['keeps the cards if there is no new product', 'b', 'a b', 9, 'a b'],
  ['replaces the cards if there is a new product', 'b c', 'a b', 9, 'b c'],
])('%s', (_, offered, shown, last, expected) => {
  const list = (text: string) =>
    text
      .split(' ')
      .filter(Boolean)
      .map((name) => product(name.replace('-', ''), !name.startsWith('-')));
  expect(names(suggestedProducts(list(offered), list(shown), last))).toBe(expected);
});
