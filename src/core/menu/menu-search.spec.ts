/*
 * Checks the search without a page: first how the stream handles a failed request, then which
 * products a term matches.
 */
import { TestBed } from '@angular/core/testing';
import { Category } from '../models/category.model';
import { Product } from '../models/product.model';
import { MenuSearch, stripProds } from './menu-search';

test('a search that fails finds nothing, and the next one works', async () => {
  vi.useFakeTimers();
  const found = [[new Product({ id: 1, name: 'Soup' })]];
  const find = vi.fn().mockRejectedValueOnce(new Error('no words')).mockResolvedValue(found);
  // The constructor needs an injection context for its clean-up, which a page would otherwise
  // provide.
  const search = TestBed.runInInjectionContext(() => new MenuSearch(find));
  for (const expected of [[], found]) {
    search.lookFor('soup');
    // Must exceed the 700 ms for which the search waits after the last input.
    await vi.advanceTimersByTimeAsync(1000);
    expect([search.results(), search.isRunning()]).toEqual([expected, false]);
  }
});

test.each(['SOUP', 'vegan', 'Vegan lunch'])('"%s" finds a product by its name or a tag, in any case', (term) => {
  // The tag is capitalised and the first term is not how the name is written, so both sides must
  // be lowered. "Vegan lunch" matches through its first word alone.
  const metadata = [{ key: 'ordering-tag', value: 'Vegan' }];
  const category = new Category({
    products: [new Product({ name: 'Soup', metadata }), new Product({ name: 'Steak' })],
  });
  expect(stripProds(term, category, 'ordering-tag').map(({ name }) => name)).toEqual(['Soup']);
});
