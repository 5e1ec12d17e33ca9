/*
 * Tests with fake timers when suggestion cards may change, and which place each product gets.
 */
import { TestBed } from '@angular/core/testing';
import { Product } from '../models/product.model';
import { SuggestionCards } from './suggestion-cards';

const products = (ids: string) => [...ids].map((id) => new Product({ id: Number(id) }));

test('keeps the cards in their places, and changes them only after a pause of the guest', async () => {
  vi.useFakeTimers();
  const cards = TestBed.runInInjectionContext(() => new SuggestionCards());
  const shown = () =>
    cards
      .products()
      .map(({ id }) => id)
      .join('');
  // With no cards yet there is nothing to wait for, so the products appear before any timer runs.
  void cards.show(products('123'));
  expect(shown()).toBe('123');

  document.body.click();
  void cards.show(products('234'));
  await vi.advanceTimersByTimeAsync(1900);
  // Restarts the pause of 2000 ms after 1900 ms, so another 1900 ms still isn't enough.
  document.body.click();
  void cards.show(products('2345'));
  await vi.advanceTimersByTimeAsync(1900);
  expect(shown()).toBe('123');
  await vi.advanceTimersByTimeAsync(200);
  // 4 takes the place of 1, 2 and 3 stay, and 5 goes to the end.
  expect(shown()).toBe('4235');

  // Products that are no longer wanted don't appear later, nor after the guest has left the page.
  document.body.click();
  void cards.show(products('6'));
  // Passing the current cards returns at once, but replaces 6 as the wanted list.
  void cards.show(cards.products());
  await vi.advanceTimersByTimeAsync(3000);
  expect(shown()).toBe('4235');
  document.body.click();
  void cards.show(products('7'));
  cards.clear();
  await vi.advanceTimersByTimeAsync(3000);
  expect(shown()).toBe('');
});
