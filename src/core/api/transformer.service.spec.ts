/*
 * Runs platform responses through the real `Transformer`, with the two API clients replaced by
 * mocks. `build` names the builder in a header, as the transformer expects, and returns the model.
 * The tests concentrate on related data that is unknown or fails to load: what is left out, what
 * is still shown and what counts as incomplete.
 */
import { HttpHeaders, HttpResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Basket } from '../models/basket.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { GorvelLocationService } from './gorvel-location.service';
import { OloOrderingService } from './olo-ordering.service';
import { Transformer, isIncomplete } from './transformer.service';

const products = [
  { id: 11, chainproductid: 501, name: 'Maple Burger' },
  { id: 12, chainproductid: 502, name: 'Iced Tea' },
];
const store = new Restaurant({ id: 101, menu: { categories: [{ id: 1, name: 'Food', products }] } });
const location = vi.fn();
const deliveryStatus = vi.fn();

beforeEach(() => {
  // The mocks are shared by all tests, so the reset drops call counts and the failures that a test
  // has set. Only restaurant 101 exists by default.
  location.mockReset().mockImplementation(async (id: number) => (id === 101 ? store : undefined));
  deliveryStatus.mockReset().mockResolvedValue([{ status: 'on its way' }]);
  TestBed.configureTestingModule({
    providers: [
      { provide: GorvelLocationService, useValue: { location } },
      { provide: OloOrderingService, useValue: { deliveryStatus } },
    ],
  });
});

/**
 * `T` is only a cast: the builder named in the header decides what is really returned.
 */
function build<T>(builder: string, body: unknown): Promise<T> {
  const headers = new HttpHeaders({ 'ui-transformer': builder });
  return TestBed.inject(Transformer).transform(new HttpResponse({ headers, body })) as Promise<T>;
}

test("adds the restaurant to a basket, and the menu's products to its lines and suggestions", async () => {
  // The lines spell the product's id in two ways, and both must find the menu's product. Product
  // 99 isn't on the menu, so its line stays, without a `categoryProduct`.
  const lines = [
    { id: 1, productId: 11 },
    { id: 2, productid: 12 },
    { id: 3, productId: 99 },
  ];
  // Suggestions are looked up by `chainproductid`. Unlike a basket line, one that isn't on the
  // menu is dropped.
  const cross_sell = [{ chainproductid: 502 }, { chainproductid: 999 }];
  const basket = await build<Basket>('basket', { id: 'b', vendorid: 101, products: lines, gorvel: { cross_sell } });
  expect(basket.restaurant).toBe(store);
  expect(basket.products.map((line) => line.categoryProduct?.name)).toEqual(['Maple Burger', 'Iced Tea', undefined]);
  expect(basket.crosssell.map(({ name }) => name)).toEqual(['Iced Tea']);
});

test('leaves out recent orders of unknown restaurants, and loads the status of deliveries that haven’t arrived', async () => {
  // Fails only the first status request, which is that of order 2. The order is still listed,
  // without deliveries, while order 3 gets its one.
  deliveryStatus.mockRejectedValueOnce(new Error('No network'));
  const deliveryaddress = { city: 'Mapleton' };
  const orders = [
    { id: '1', vendorid: 999 },
    { id: '2', vendorid: 101, deliveryaddress, status: 'In transit' },
    { id: '3', vendorid: 101, deliveryaddress, status: 'In transit' },
    { id: '4', vendorid: 101, deliveryaddress, status: 'Completed' },
  ];
  // Order 1 drops out with its unknown restaurant, and order 4 needs no status because it is
  // completed.
  const recent = await build<Order[]>('recent', { orders });
  expect(recent.map(({ id, deliveries }) => [id, deliveries?.length ?? 0])).toEqual([
    ['2', 0],
    ['3', 1],
    ['4', 0],
  ]);
  // Each unknown restaurant is requested only once.
  await build('recent', { orders });
  // Both builds use the same `Transformer` instance, which remembers 999 as unknown after the
  // first.
  expect(location.mock.calls.filter(([id]) => id === 999)).toHaveLength(1);
});

test.each([
  ['recent', 'orders'],
  ['favorite', 'faves'],
])('if one restaurant can’t be loaded, the rest of "%s" is shown, but not cached', async (builder, list) => {
  const down = new Set([102]);
  location.mockImplementation(async (id: number) => {
    if (down.has(id)) throw new Error('No network');
    // An unknown restaurant resolves to `undefined`, while one that can't be loaded throws. Only
    // the second makes the list incomplete.
    return id === 999 ? undefined : store;
  });
  const read = async () => {
    const built = await build<{ id: number }[]>(builder, {
      [list]: [101, 102, 999, 103].map((vendorid) => ({ id: vendorid, vendorid })),
    });
    // The mark belongs to the array object itself, so `isIncomplete` must get `built` and not a
    // mapped copy.
    return [built.map(({ id }) => id), isIncomplete(built)];
  };
  expect(await read()).toEqual([[101, 103], true]);
  // Restaurant 102 can be loaded again, so the second read has it and counts as complete, although
  // 999 is still left out.
  down.clear();
  expect(await read()).toEqual([[101, 102, 103], false]);
});

test('shows a placed order even if its restaurant can’t be loaded', async () => {
  // The order is then built from its own record alone, without a restaurant.
  location.mockRejectedValue(new Error('No network'));
  expect(await build('order', { id: '7', vendorid: 101 })).toMatchObject({ id: '7' });
});

test('leaves out hidden restaurants from a search', async () => {
  CoreEnvironment.hiddenLocationExtRefs = ['999'];
  // Restaurant 2 is hidden by the setting, restaurant 3 by its own flag.
  const restaurants = [
    { id: 1, extref: '1' },
    { id: 2, extref: '999' },
    { id: 3, hideFromSearch: true },
  ];
  const found = await build<Restaurant[]>('restaurants', { restaurants });
  expect(found.map(({ id }) => id)).toEqual([1]);
  // An empty array as the whole body gives `undefined`, not an empty list.
  expect(await build('restaurants', [])).toBeUndefined();
});
