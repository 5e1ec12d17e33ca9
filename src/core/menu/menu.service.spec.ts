/*
 * Checks the samples of products and the structured data that the menu service supplies. One menu
 * with flat and nested categories serves both tests. The schema test uses the real document and
 * settings, so its order matters: first without the setting, then with it, then a second write.
 */
import { TestBed } from '@angular/core/testing';
import { Menu } from '../models/menu.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { OnDemand } from '../shell/on-demand.service';
import { MenuService } from './menu.service';

beforeEach(() => TestBed.configureTestingModule({ providers: [{ provide: OnDemand, useValue: {} }] }));

/**
 * Ids count up from `from`. The ranges do not overlap, so the number of different ids equals the
 * number of different products.
 */
const products = (count: number, from: number) =>
  Array.from({ length: count }, (_, index) => ({ id: from + index, name: `Dish ${from + index}` }));
const menu = new Menu({
  imagepath: '/pictures/',
  categories: [
    { id: 1, name: 'Two', products: products(2, 10) },
    { id: 2, name: 'Five', products: products(5, 20) },
    {
      id: 3,
      name: 'Nested',
      categories: [
        { name: 'One', products: products(1, 30) },
        { name: 'Four', products: products(4, 40) },
      ],
    },
  ],
});

test('a sample takes up to three products of a category, none twice', () => {
  const service = TestBed.inject(MenuService);
  const [two, five, nested] = menu.categories;
  const count = (category?: (typeof menu.categories)[0]) =>
    new Set(service.getRandomizedProducts(menu, category).map(({ id }) => id)).size;
  // Two gives 2 and Five is cut to 3. Nested is sampled by sub-category: 1 + 3 = 4. Without a
  // category, the whole menu gives 2 + 3 + 1 + 3 = 9.
  expect([two, five, nested, undefined].map(count)).toEqual([2, 3, 4, 9]);
});

test('adds the schema of the first menu only, with days grouped by hours', () => {
  const day = (weekday: string, from: string, to: string) => ({
    weekday,
    start: `20261221 ${from}`,
    end: `20261221 ${to}`,
  });
  const ranges = [
    day('Sun', '00:00', '00:00'),
    ...['Mon', 'Tue', 'Wed'].map((weekday) => day(weekday, '06:00', '22:00')),
    day('Sat', '07:00', '22:00'),
  ];
  const calendars = { calendar: [{ type: 'business', ranges }] };
  const service = TestBed.inject(MenuService);
  const write = (city: string) => {
    const place = new Restaurant({ id: 1, city, utcoffset: -5, calendars });
    service.loadMenuSchemaToDOM(service.getDefaultMenuSeoSchema(place, menu));
    return document.getElementById('menu_schema')?.textContent;
  };
  // Without the setting the schema is `null`, and no element may appear in the document.
  expect(write('Dayton')).toBeUndefined();
  CoreEnvironment.menuSchema = { priceRange: '$' };
  try {
    const schema = JSON.parse(write('Dayton')!);
    expect(schema.openingHours).toEqual(['Su', 'Mo,Tu,We 06:00-22:00', 'Sa 07:00-22:00']);
    expect(schema.hasMenu.hasMenuSection[0].hasMenuItem[0]).toMatchObject({
      name: 'Dish 10',
      nutrition: { calories: '' },
    });
    // The element of the first write stays in place, so the second city must not replace it.
    expect(write('Salem')).toContain('Dayton');
  } finally {
    // The document outlives the test, so the element has to be removed even if an expectation
    // fails.
    document.getElementById('menu_schema')?.remove();
  }
});
