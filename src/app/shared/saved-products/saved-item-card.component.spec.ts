/*
 * Calls `order` on a real card with stubbed services and checks the three outcomes: the item is
 * added, it is refused, or no restaurant is chosen yet. Each case is judged by the toast, the
 * navigation and the call to the saved products service.
 */
import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { BAG_TOASTS } from '../add-item-toast';
import { SavedItemCardComponent } from './saved-item-card.component';
import { SavedProductService } from './saved-product.service';

const place = new Restaurant({ id: 101, menu: { categories: [] } });
/**
 * The saved item's own name is empty, so the heading has to come from the product inside it.
 */
const product = new SavedProduct({ id: 7, name: '', product: { name: 'Maple Classic' } });

// The columns after the state are the service's answer, whether the toast appears, and the number
// of navigations.
test.each([
  ['the chosen restaurant', { selectedLocation: place }, true, true, 0],
  ['a refusal', { selectedLocation: place }, false, false, 0],
  ['no restaurant yet', {}, true, false, 1],
])('"+ Add" with %s', async (_, state, isAdded, isTold, visits) => {
  // The toast's state is shared by all cases, so one left open by an earlier case would falsify
  // the result.
  BAG_TOASTS.added.isShown.set(false);
  const addToBasketSavedProduct = vi.fn().mockResolvedValue(isAdded);
  const navigate = vi.fn().mockResolvedValue(true);
  TestBed.configureTestingModule({
    providers: [
      { provide: AppStateSelectors, useValue: { now: () => state } },
      { provide: AppStateActions, useValue: {} },
      { provide: EventStateActions, useValue: {} },
      { provide: SavedProductService, useValue: { addToBasketSavedProduct } },
      { provide: Router, useValue: { navigate } },
    ],
  });
  // `location` isn't bound, so the card has to take the restaurant from the state.
  const fixture = TestBed.createComponent(SavedItemCardComponent, {
    bindings: [inputBinding('product', () => product)],
  });
  fixture.detectChanges();
  const card: HTMLElement = fixture.nativeElement;
  expect(card.querySelector('h3')?.textContent).toBe('Maple Classic');

  await fixture.componentInstance.order(product);
  expect(BAG_TOASTS.added.isShown()).toBe(isTold);
  expect(navigate.mock.calls).toEqual(visits ? [[['/location'], { queryParams: { savedProductId: 7 } }]] : []);
  if (!visits) expect(addToBasketSavedProduct).toHaveBeenCalledExactlyOnceWith(product, place, place.menu);
});
