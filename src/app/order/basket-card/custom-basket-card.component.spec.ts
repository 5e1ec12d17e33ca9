/*
 * Draws the card for a basket of two lines and checks what it shows, sends and reports. `draw`
 * replaces the actions and both reporting services with mocks, and each test supplies the actions
 * it expects to be called. The basket is an input here, so an answer from a mocked action doesn't
 * change the card's lines. A test that wants the new basket on the screen has to set `order`
 * again.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { AlertModalConfig } from '../../../core/models/alert-modal-config.model';
import { BasketChoice, BasketProduct } from '../../../core/models/basket-product.model';
import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { MParticleProductActionType } from '../../../core/native/mparticle';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { rootReducers } from '../../../core/state/root.reducers';
import { screenOf } from '../../../core/util/screen-fixture';
import { MParticleService } from '../../analytics/mparticle.service';
import { SavedProductService } from '../../shared/saved-products/saved-product.service';
import { basketChoiceTree, choiceText } from './basket-choice-tree';
import { CustomBasketCardComponent } from './custom-basket-card.component';

const bag = (quantity: number) =>
  new Basket({
    id: 'b1',
    products: [
      { id: 7, productId: 1, name: 'Maple Classic', quantity, totalcost: 5 * quantity },
      { id: 8, productId: 99, name: 'Gone from the menu', quantity: 1, totalcost: 3 },
    ],
  });

/**
 * Creates the card as the bag shows it, editable and with a quantity selector, and returns the
 * mocks together with helpers for the screen. Call it once for each test, because it configures
 * the `TestBed`.
 */
function draw(actions: object) {
  const events = { addedToBasket: vi.fn(), removedFromBasket: vi.fn() };
  const reports = { updateMParticleCart: vi.fn(), removeMParticleProduct: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideStore(rootReducers),
      provideTranslateService(),
      { provide: AppStateActions, useValue: actions },
      { provide: EventStateActions, useValue: events },
      { provide: MParticleService, useValue: reports },
      { provide: SavedProductService, useValue: { getSavedProducts: () => of([]) } },
    ],
  });
  const fixture = TestBed.createComponent(CustomBasketCardComponent);
  const categories = [{ id: 4, name: 'Burgers', products: [{ id: 1, name: 'Maple Classic', maximumquantity: 9 }] }];
  const inputs = {
    order: bag(1),
    menu: new Menu({ categories } as never),
    location: new Restaurant({ id: 101, slug: 'mill' }),
    editable: true,
    quantitySelector: true,
  };
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  // Collects what `busyLoader` emits. An output doesn't repeat earlier values, so the subscription
  // has to come before the first tap.
  const busy: Promise<unknown>[] = [];
  fixture.componentInstance.busyLoader.subscribe((promise) => busy.push(promise));
  fixture.detectChanges();
  const { element, control, tap, settle } = screenOf(fixture);
  const [first, second] = element.querySelectorAll('li');
  const shown = () => first.querySelector('input')!.value;
  return { fixture, events, reports, busy, first, second, control, tap, shown, settle };
}

test.each([
  { choices: [], text: '' },
  { choices: ['Aged Cheddar', 'Pickles 2'], text: 'aged cheddar, pickles (2)' },
  { choices: ['Combo', '-Drink', '--Cola', '-Side', '--Fries'], text: 'combo: drink: cola, side: fries' },
])('names the choices "$text"', ({ choices, text }) => {
  // In the samples, leading hyphens give the depth and a digit at the end gives the quantity.
  // "Pickles 2" becomes indent 0 with quantity 2, and "--Cola" becomes indent 2 with quantity 1.
  const list = choices.map((choice) => {
    const [, indent, name, quantity] = /^(-*)(\D+?)(?: (\d))?$/.exec(choice)!;
    return new BasketChoice({ indent: indent.length, name, quantity: Number(quantity ?? 1) });
  });
  expect(choiceText(basketChoiceTree(list))).toBe(text);
});

test('a new quantity is sent immediately, and added items are reported', async () => {
  const updateInBasket = vi.fn<(lines: BasketProduct[]) => Promise<object>>(async () => ({ payload: bag(2) }));
  const { tap, shown, settle, events, reports, fixture } = draw({ updateInBasket });
  const line = fixture.componentInstance.order()!.products[0];
  await tap(/^Increase/);
  expect(updateInBasket.mock.calls[0][0]).toMatchObject([{ id: 7, productId: 1, quantity: 2 }]);
  // The card sends a copy with the new quantity. The line of the input must stay as it was,
  // because it is what the card returns to after a refusal.
  expect(line.quantity).toBe(1);
  fixture.componentRef.setInput('order', bag(2));
  await settle();
  expect(shown()).toBe('2');
  // The platform's line now holds two items for 10, but the report must hold only the one that was
  // added, for 5.
  expect(events.addedToBasket.mock.calls[0][0]).toMatchObject([{ basketProduct: { quantity: 1, totalcost: 5 } }]);

  updateInBasket.mockResolvedValue({ payload: bag(1) });
  await tap(/^Decrease/);
  expect(events.addedToBasket).toHaveBeenCalledOnce();
  expect(events.removedFromBasket).not.toHaveBeenCalled();
  // The quantities are positive in both directions. Only the action tells an added item from a
  // removed one.
  expect(reports.updateMParticleCart.mock.calls.map(([{ quantity }, action]) => [quantity, action])).toEqual([
    [1, MParticleProductActionType.AddToCart],
    [1, MParticleProductActionType.RemoveFromCart],
  ]);
});

test('quick taps all count; after a refusal, the old quantity is restored and the reason shown once', async () => {
  // `Date` is faked together with the timers, because `debounceTime` also compares the current
  // time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  const openAlertModal = vi.fn();
  const refusal = [{ message: 'Only one for each guest.' }];
  // Each request is refused 900 ms after its tap. The taps come at 0 and 300 ms, so the refusals
  // arrive at 900 and 1200 ms.
  const updateInBasket = vi.fn<(lines: BasketProduct[]) => Promise<never>>(
    () => new Promise((_, reject) => setTimeout(() => reject(refusal), 900)),
  );
  const { control, shown, busy, fixture, events } = draw({ updateInBasket, openAlertModal });
  for (const quantity of ['2', '3']) {
    control(/^Increase/).click();
    expect(shown()).toBe(quantity);
    await vi.advanceTimersByTimeAsync(300);
  }
  expect(updateInBasket.mock.calls.map(([[line]]) => line.quantity)).toEqual([2, 3]);
  // It is 600 ms after the first tap, but only 300 ms after the second, which started the delay
  // again. The page is covered at 900 ms.
  expect(busy).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(400);
  expect(busy).toHaveLength(1);
  await vi.runAllTimersAsync();
  await Promise.all(busy);
  fixture.detectChanges();
  expect(shown()).toBe('1');
  // The first refusal arrives while the second step is still open, so it is ignored. Only the
  // refusal of the last step opens the dialog.
  expect(openAlertModal).toHaveBeenCalledOnce();
  expect(openAlertModal.mock.calls[0][0].description).toEqual(['Only one for each guest.']);
  expect(events.addedToBasket).not.toHaveBeenCalled();
});

test('minus at one asks before it removes the line; a line without a product can only be removed', async () => {
  const deleteFromBasket = vi.fn(async () => undefined);
  const openAlertModal = vi.fn<(alert: AlertModalConfig) => void>();
  const updateInBasket = vi.fn();
  const { fixture, busy, tap, first, second, events, settle } = draw({
    deleteFromBasket,
    openAlertModal,
    updateInBasket,
  });
  expect(first.querySelector('a')!.getAttribute('href')).toBe('/location/mill/menu/burgers/maple-classic/7');
  expect(second.querySelector('.tools')!.textContent!.trim()).toBe('Remove');

  // Taps minus and then answers the dialog through the callback of the latest alert, as the guest
  // would.
  const answer = async (confirmed: boolean) => {
    await tap(/^Decrease/);
    openAlertModal.mock.lastCall![0].callback!(confirmed);
    await settle();
  };
  await answer(false);
  expect(deleteFromBasket).not.toHaveBeenCalled();
  // An element can take the focus only while it is in the document.
  document.body.append(fixture.nativeElement);
  const reached = second.querySelector('button')!;
  reached.focus();
  await answer(true);
  await Promise.all(busy);
  await settle();
  expect(document.activeElement, 'what the guest has focused while the line was removed').toBe(reached);
  expect(deleteFromBasket).toHaveBeenCalledTimes(1);
  expect(events.removedFromBasket).toHaveBeenCalledTimes(1);
  expect(updateInBasket).not.toHaveBeenCalled();
});
