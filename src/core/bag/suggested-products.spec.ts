import { Product } from '../models/product.model';
import { suggestedProducts } from './suggested-products';

const product = (name: string, now = true) => new Product({ name, availability: { always: false, now } });
const names = (list: Product[]) => list.map(({ name }) => name).join(' ');

test.each([
  ['twice the same, or sold out', 'a b a -c d', '', 9, 'a b d'],
  ['as many as the limit lets through', 'a b c d', '', 2, 'a b c'],
  ['nothing new: the cards stay', 'b', 'a b', 9, 'a b'],
  ['something new', 'b c', 'a b', 9, 'b c'],
])('%s', (_, offered, shown, last, expected) => {
  const list = (text: string) =>
    text
      .split(' ')
      .filter(Boolean)
      .map((name) => product(name.replace('-', ''), !name.startsWith('-')));
  expect(names(suggestedProducts(list(offered), list(shown), last))).toBe(expected);
});
