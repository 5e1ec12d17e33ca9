import { TestBed } from '@angular/core/testing';
import { Product } from '../models/product.model';
import { MenuSearch } from './menu-search';

test('a search that fails finds nothing, and the next one works', async () => {
  vi.useFakeTimers();
  const found = [[new Product({ id: 1, name: 'Soup' })]];
  const find = vi.fn().mockRejectedValueOnce(new Error('no words')).mockResolvedValue(found);
  const search = TestBed.runInInjectionContext(() => new MenuSearch(find));
  for (const expected of [[], found]) {
    search.lookFor('soup');
    await vi.advanceTimersByTimeAsync(1000);
    expect([search.results(), search.isRunning()]).toEqual([expected, false]);
  }
});
