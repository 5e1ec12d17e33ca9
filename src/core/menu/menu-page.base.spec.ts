/*
 * Runs the menu page through a bare subclass, with a real router and a facade whose requests are
 * answered by fixtures. `open` fills the state, goes to the address of a category and only then
 * creates the page. Tests change the state by dispatching, start a visit with `enter` and read the
 * signals of the page or the state. The clock is fake, so timers of the page run only as far as a
 * test advances it.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Navigation, Router, RouterStateSnapshot, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, of } from 'rxjs';
import { Answers, basketAt, facadeWith, offline, restaurant } from '../facade/facade-fixture';
import { Basket } from '../models/basket.model';
import { Menu } from '../models/menu.model';
import { AvailabilityService } from '../restaurant-choice/availability.service';
import { PopoverService } from '../shell/popover.service';
import { AppStateActionType as Type } from '../state/app-state';
import { MenuPageBase } from './menu-page.base';

@Component({ template: '' })
class MenuPage extends MenuPageBase {}

/**
 * The only soup is excluded from delivery, so the whole category must disappear in that mode. The
 * salad has no exclusion and stays in both.
 */
const menu = new Menu({
  id: 1,
  categories: [
    { id: 1, name: 'Soups', products: [{ id: 1, name: 'Soup', unavailablehandoffmodes: ['delivery'] }] },
    { id: 2, name: 'Salads', products: [{ id: 2, name: 'Salad' }] },
  ],
});

const elsewhere = restaurant(2, { slug: 'mill' });

async function open(query = '', answers: Answers = {}, products = menu) {
  vi.useFakeTimers();
  const params = { slug: 'main', category: 'soups' };
  const address = new BehaviorSubject(params);
  // The route reports no query, even if `query` is given. The page has to take the mode of a link
  // from the router's URL.
  const route = { snapshot: { params, queryParams: {} }, params: address, queryParams: of({}) };
  const popovers = { presentPopover: vi.fn(async () => undefined) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      provideRouter([{ path: '**', children: [] }]),
      { provide: ActivatedRoute, useValue: route },
      { provide: PopoverService, useValue: popovers },
    ],
  });
  const place = restaurant(1, {
    slug: 'main',
    isavailable: true,
    supportscurbside: true,
    supportsonlineordering: true,
  });
  const basket = basketAt(1, { deliverymode: 'pickup' });
  // An id other than that of `elsewhere` is answered with the restaurant of the address.
  const location = (id: unknown) => (id === elsewhere.id ? elsewhere : place);
  // The answers of a test come last, so they replace the defaults for `location` and `menu`.
  const facade = facadeWith({ location, menu: products, ...answers }, { globalMenuId: 9 });
  // Menu, restaurant and basket must be in the state before the page is created, because its
  // effects depend on them.
  facade.dispatch(Type.SET_MENU, products);
  facade.dispatch(Type.SET_LOCATION, place);
  facade.dispatch(Type.SET_BASKET, basket);
  await TestBed.inject(Router).navigateByUrl(`/location/main/menu/soups${query}`);
  const page = TestBed.createComponent(MenuPage).componentInstance;
  // Starts a visit and advances 1500 ms, which is past the 1000 ms that the page waits before it
  // reports the menu as viewed.
  const enter = () => (page.ionViewWillEnter(), vi.advanceTimersByTimeAsync(1500));
  return { ...facade, page, address, popovers, enter };
}

test('the active menu has no products that the hand-off mode excludes, but the menu itself does', async () => {
  const { page, dispatch } = await open();
  const names = () => page.activeMenu()?.categories.map(({ name }) => name);
  expect(names()).toEqual(['Soups', 'Salads']);
  // Only the basket changes here. The active menu must follow it without a new visit or request.
  dispatch(Type.SET_BASKET, basketAt(1, { deliverymode: 'delivery' }));
  expect(names()).toEqual(['Salads']);
  // Filtering must not alter the loaded menu, or the soup would still be missing after a change
  // back to pickup.
  expect(page.selectedMenu()?.categories[0].products).toHaveLength(1);
});

test('shows once which product was added', async () => {
  const { popovers, enter } = await open();
  TestBed.inject(AvailabilityService).lastItemAdded = 'Fries';
  await enter();
  // The second visit must find the product name already cleared, so one call is expected in total.
  await enter();
  expect(popovers.presentPopover.mock.calls).toEqual([[null, 'Item Added to Bag', 'Added Fries to your bag.', 'cart']]);
});

test('each link can request curbside once, also for a new order', async () => {
  const createBasket = () => basketAt(1, { deliverymode: 'pickup' });
  const deliveryMode = () => basketAt(1, { deliverymode: 'curbside' });
  const { enter, dispatch, now } = await open('', { createBasket, deliveryMode });
  const router = TestBed.inject(Router);
  // Without a basket the link has to wait, as there is no order whose mode it could set. The visit
  // below creates one.
  dispatch(Type.SET_BASKET, null);
  await router.navigateByUrl('/location/main/menu/soups?mode=curbside&x=1');
  await enter();
  // Only `mode` leaves the address; the unrelated `x=1` must survive.
  expect([now().basket?.isCurbside(), router.url]).toEqual([true, '/location/main/menu/soups?x=1']);
  // Stands for a new order on the same page. The address no longer holds a mode, so the order
  // stays at pickup.
  dispatch(Type.SET_BASKET, createBasket());
  await enter();
  expect(now().basket?.isCurbside()).toBe(false);

  // A new link counts again, although an earlier one was already used up.
  await router.navigateByUrl('/location/main/menu/salads?mode=curbside');
  await enter();
  expect(now().basket?.isCurbside()).toBe(true);
});

// The last column holds the titles of the expected alerts: a guest who loses food worth 12.5 is
// told, one with a subtotal of 0 is not.
test.each([
  ['food', 12.5, ['Your Bag']],
  ['nothing', 0, []],
])('an expired bag with %s is replaced by a new one', async (_, subtotal, told) => {
  const { page, enter, actions, dispatch, now, alerts } = await open('', {
    getBasket: new HttpErrorResponse({ status: 404, error: { message: 'This basket has ended.' } }),
    createBasket: () => basketAt(1, { id: 'new' }),
  });
  dispatch(Type.SET_BASKET, basketAt(1, { id: 'old', subtotal }));
  await enter();
  // Requests the old bag, which the 404 answer declares gone. The page must end with the new bag
  // and without a trouble message.
  await actions.refreshBasket();
  await vi.advanceTimersByTimeAsync(100);
  expect([now().basket?.id, page.trouble()]).toEqual(['new', null]);
  expect(alerts().map(({ title }) => title)).toEqual(told);
});

test('for a restaurant with an empty menu, the global menu is loaded', async () => {
  const empty = new Menu({ id: 1, categories: [] });
  // Id 9 is the `globalMenuId` that `open` configures, so every other id gets the empty menu.
  const answers = { menu: ({ id }: { id: number }) => (id === 9 ? menu : empty) };
  const { page, enter } = await open('', answers, empty);
  await enter();
  expect([page.selectedMenu(), page.globalMenu()?.categories.length]).toEqual([null, 2]);
});

const food = { deliverymode: 'pickup', products: [{ id: 7, name: 'Soup' }] };
test.each([
  ['shows the menu after the items in the bag have moved there', () => basketAt(1, food), true],
  ['shows no menu if the items in the bag can’t be moved there', offline, false],
])('%s', async (_, answer, isShown) => {
  let end!: (answer: unknown) => void;
  // Stays pending until the test calls `end`, which makes the state during the move observable.
  // `end` is assigned only once the page has requested the transfer.
  const transfer = () => new Promise((resolve) => (end = resolve));
  const { page, enter, dispatch } = await open('', { transfer, getBasket: (basket: Basket) => basket });
  // Restaurant and bag are now those of `mill`, while the address still names `main`. Entering
  // therefore has to move the items.
  dispatch(Type.SET_LOCATION, elsewhere);
  dispatch(Type.SET_BASKET, basketAt(elsewhere.id, food));
  await enter();
  expect(page.selectedMenu()).toBeNull();
  end(answer());
  await vi.advanceTimersByTimeAsync(100);
  // Loading must end in both cases, so that a failed move does not leave the page waiting.
  expect([page.retrievingLocation(), !!page.selectedMenu()]).toEqual([false, isShown]);
});

test.each([
  ['succeeds', 1, 'Salads'],
  ['is cancelled by a tap on the old one', null, 'Soups'],
])('another category is shown before the navigation, which then %s', async (_, id, name) => {
  const { page, enter } = await open();
  await enter();
  // Pretends that navigation 1 is running, so that the early category can be tied to it.
  const navigation = vi.spyOn(TestBed.inject(Router), 'currentNavigation').mockReturnValue({ id: 1 } as Navigation);
  const root = { params: { slug: 'main', category: 'salads' } };
  const turn = page.showCategoryEarly({ root } as unknown as RouterStateSnapshot);
  expect(page.selectedCategory()?.name).toBe('Salads');
  // With id 1 the navigation is still the same and Salads stays. With `null` it has gone, and the
  // page must return to Soups, which the address still names.
  navigation.mockReturnValue(id ? ({ id } as Navigation) : null);
  await vi.advanceTimersByTimeAsync(100);
  expect([await turn, page.selectedCategory()?.name]).toEqual([true, name]);
});
