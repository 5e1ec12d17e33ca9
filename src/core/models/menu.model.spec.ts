/*
 * Tests how a menu is built from a platform record and how availability is decided. One shared
 * record covers inherited metadata, sub-categories, a repeated category and single-use items. The
 * tests read it through Menu, Restaurant and Basket, and must leave it unchanged because they
 * share it. The later tests cover single rules, the same product at another restaurant, slugs and
 * the category that opens first.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs } from '../util/date';
import { AvailabilityRule } from './availability-rule.model';
import { Basket } from './basket.model';
import { findProductByProperty, initialCategory } from './menu-lookups';
import { slugify } from './menu-metadata';
import { Menu } from './menu.model';
import { Product } from './product.model';
import { Restaurant } from './restaurant.model';

/**
 * The quotes in the value have a backslash before them, which must be removed before parsing. The
 * rule allows any day until 10:30.
 */
const breakfast = { key: 'availability', value: '{\\"day\\":\\"everyday\\",\\"endTime\\":\\"10:30\\"}' };
const image = (filename: string) => [{ groupname: 'mobile-webapp-menu', filename }];

/** A menu of the platform. "Drinks" has sub-categories, and the restaurant entered "Burgers" twice by mistake. */
const record = {
  id: 5,
  store_id: 101,
  imagepath: '/images/',
  restaurant: { id: 101, extref: '7101', utcoffset: -5 },
  categories: [
    {
      id: 10,
      name: 'Burgers',
      images: image('burgers.webp'),
      metadata: [{ key: 'auto-add', value: 'true' }, breakfast],
      products: [
        {
          id: 1,
          chainproductid: 2101,
          category_id: 10,
          name: 'Classic Burger',
          basecalories: null,
          maximumquantity: '12',
        },
        {
          id: 2,
          chainproductid: 2102,
          category_id: 10,
          name: 'Fries & Shakes',
          basecalories: 540,
          images: image('fries.webp'),
          maximumbasketquantity: '3',
          metadata: [
            { key: 'auto-add', value: 'false' },
            { key: 'product-add', value: '[{"chainproductid":4001,"quantity":1,"choices":[{"chainchoiceid":9}]}]' },
            { key: 'availability', value: 'not JSON' },
          ],
        },
      ],
    },
    {
      id: 20,
      name: 'Drinks',
      metadata: [{ key: 'display', value: 'hidden' }],
      products: [{ id: 3, chainproductid: 6001, name: 'Tap Water' }],
      subCategories: [{ id: 21, name: 'Shakes', products: [{ id: 4, chainproductid: 6002, name: 'Vanilla Shake' }] }],
    },
    { id: 30, name: 'Burgers', products: [] },
  ],
  singleusecategories: [{ name: 'Utensils', products: [{ id: 5, chainproductid: 7001, name: 'Napkins' }] }],
};

test('a menu has its categories, rules and look-ups', () => {
  // Building a menu must not modify its input, which the comparison with this clone proves.
  const sent = structuredClone(record);
  const menu = new Menu(record);
  expect(record).toEqual(sent);
  // The second, empty "Burgers" is gone, while the single-use category is listed twice. Code that
  // shows categories must allow for that, as listedCategories does with its Set.
  expect(menu.categories.map(({ name }) => name)).toEqual(['Burgers', 'Drinks', 'Utensils', 'Utensils']);

  const [burger, fries] = menu.getCategoryById(10)!.products;
  // Null calories become 0 plus a flag, the text 12 becomes a number, and a missing minimum
  // becomes 1.
  expect(burger).toMatchObject({ nocaloriesprovided: true, basecalories: 0, maximumquantity: 12, minimumquantity: 1 });
  expect(burger.getProductUrl(true)).toEqual(['/menu', 'burgers', 'classic-burger']);
  // The burger has no image and takes that of its category; the fries have their own.
  expect([burger.getProductImage(menu), fries.getProductImage(menu)]).toEqual([
    '/images/burgers.webp',
    '/images/fries.webp',
  ]);
  // The burger inherits auto-add from its category. The fries' own value false overrides it.
  expect([burger.canAutoApply(), fries.canAutoApply()]).toEqual([true, false]);
  // The fries are limited by maximumbasketquantity, the burger by maximumquantity.
  expect([burger.getMaximumQuantity(), fries.getMaximumQuantity()]).toEqual([12, 3]);
  expect(fries.productAddRules).toMatchObject([{ chainproductid: 4001, choices: [{ chainchoiceid: 9 }] }]);

  // The record has no such metadata; the menu adds it to the categories for single-use items.
  const utensils = menu.getCategoryByMeta('category-type', 'single-use');
  expect(utensils).toHaveLength(2);
  expect(utensils[0].hiddenCategory()).toBe(true);
  expect(utensils[1].products[0].category!.id).toBe(utensils[0].id);
  // "Shakes" has no metadata of its own and is hidden through its parent "Drinks".
  expect(menu.getCategoryById(20)!.categories[0].hiddenCategory()).toBe(true);
  // No category has the id 0, so the product is found by its chainproductid.
  expect(menu.getCategoryByProduct({ category_id: 0, chainproductid: 2102 })!.name).toBe('Burgers');
  expect(findProductByProperty('chainproductid', 6002, menu)!.category!.parent_category!.name).toBe('Drinks');
  // Product 3 belongs directly to "Drinks". The search skips the products of a category with
  // sub-categories, whereas 6002 above lies in "Shakes".
  expect(findProductByProperty('id', 3, menu)).toBeUndefined();
});

test('a copy of a menu equals it and shares no category', () => {
  const menu = new Menu(record);
  const copy = new Menu(menu);
  // Equality also shows that copying doesn't add the single-use categories a second time.
  expect(copy).toEqual(menu);
  // Removing a product from the copy would show up in the original if they shared the list.
  copy.categories[0].products.pop();
  expect(menu.categories[0].products).toHaveLength(2);
  expect(menu.categories).toHaveLength(4);
});

// The rows mark the limits of a rule. The end minute is included: 14:00:30 still passes, 14:01
// doesn't. Days can be a text or a list, short or long, in any case. The words open and close
// cover 00:00 to 23:59. The day "holiday" doesn't match 25 December, and store ids are compared
// with the extref 7101.
test.each([
  // 2026-12-23 is a Wednesday.
  [{ day: 'weekdays', startTime: 'open', endTime: 'close' }, '2026-12-23T00:00', true],
  [{ day: 'weekdays', startTime: 'open', endTime: 'close' }, '2026-12-23T23:59', true],
  [{ day: 'weekdays' }, '2026-12-26T12:00', false],
  [{ day: 'Weekends' }, '2026-12-26T12:00', true],
  [{ day: 'fri, Mo', startTime: '11:00', endTime: '14:00' }, '2026-12-25T14:00:30', true],
  [{ day: 'fri, Mo', startTime: '11:00', endTime: '14:00' }, '2026-12-25T14:01', false],
  [{ day: ['fri', 'Mo'], startTime: '11:00' }, '2026-12-21T11:00', true],
  [{ day: 'holiday' }, '2026-12-25T12:00', false],
  [{ storeIds: '7102, 7101' }, '2026-12-23T12:00', true],
  [{ storeIds: ['7103'] }, '2026-12-23T12:00', false],
])('the rule %j at %s: %s', (rule, time, allowed) => {
  const built = new AvailabilityRule(rule);
  expect(built.allows(dayjs(time), '7101')).toBe(allowed);
  // A built rule can be passed in again and keeps its meaning.
  expect(new AvailabilityRule(built)).toEqual(built);
});

test('a product is available by the rules of its category at the wanted time, also at another restaurant', () => {
  const restaurant = new Restaurant({ id: 101, extref: '7101', utcoffset: -5, menu: record });
  const burger = findProductByProperty('chainproductid', 2101, restaurant.menu)!;
  const fries = findProductByProperty('chainproductid', 2102, restaurant.menu)!;
  // Makes a basket for the given local time, written as date, space and time.
  const at = (timewanted: string) =>
    new Basket({ vendorid: 101, restaurant, timewanted, products: [{ productId: 1, categoryProduct: burger }] });
  const [morning, noon] = [at('20261223 10:30'), at('20261223 12:00')];
  // 10:30 itself is still allowed. The fries have an availability entry of their own, and although
  // it can't be read, the category's end at 10:30 doesn't apply to them.
  expect([burger.isAvailable(morning), burger.isAvailable(noon), fries.isAvailable(noon)]).toEqual([true, false, true]);

  const [burgers] = record.categories;
  // Makes a second restaurant whose burger category has no hours and just one product, changed by
  // the argument.
  const elsewhere = (product: object) =>
    new Restaurant({
      id: 102,
      extref: '7102',
      utcoffset: -6,
      menu: { categories: [{ ...burgers, metadata: [], products: [{ ...burgers.products[0], ...product }] }] },
    });
  // The product is looked up there by chainproductid and the rules of that restaurant count, so
  // noon is fine. It is unavailable if it is disabled there or has no counterpart, as with the
  // fries.
  expect(burger.isAvailable(noon, elsewhere({}))).toBe(true);
  expect(burger.isAvailable(noon, elsewhere({ availability: { isdisabled: true } }))).toBe(false);
  expect(burger.isAvailable(noon, elsewhere({ chainproductid: 1 }))).toBe(false);
  expect(fries.isAvailable(noon, elsewhere({}))).toBe(false);
});

test('categories with the display of `filterCategory` are left out', () => {
  // "Drinks" has the display value hidden, so it is dropped entirely instead of being kept as a
  // hidden category.
  CoreEnvironment.filterCategory = 'hidden';
  expect(new Menu(record).getCategoryById(20)).toBeUndefined();
});

test.each([
  ['Big Breakfast Platter!', 'big-breakfast-platter'],
  [' Fries & Shakes ', 'fries-shakes'],
])('slug of "%s"', (name, slug) => {
  // The second text becomes -fries-&-shakes-, then -fries--shakes- without the sign, then
  // -fries-shakes-, and finally loses its outer hyphens.
  expect(slugify(name)).toBe(slug);
  expect(new Product({ name }).slug).toBe(slug);
});

test('a menu opens the first listed category that is available for the order, or now without an order', () => {
  // The mere presence of the key hidden keeps a category out of the list, whatever its value.
  const hidden = { metadata: [{ key: 'hidden', value: 'true' }], products: [] };
  const morning = { products: [{ id: 1, metadata: [breakfast] }] };
  const menu = new Menu({
    restaurant: { utcoffset: -5 },
    categories: [
      { id: 1, name: 'Cards', ...hidden },
      { id: 2, name: 'Eggs', ...morning },
      { id: 3, name: 'Soups' },
    ],
  } as object);
  const at = (hour: string) => new Basket({ timemode: 'advance', timewanted: `20261224 ${hour}:00` });
  // At 09:00 "Eggs" is open. At 12:00 its only product is past 10:30, so "Soups" follows, which
  // counts as available because it has no products.
  expect([initialCategory(menu, at('09')), initialCategory(menu, at('12'))].map((shown) => shown?.name)).toEqual([
    'Eggs',
    'Soups',
  ]);
  // Sets the clock first and then asks without an order. The times carry the restaurant's own
  // offset of -5 hours.
  const openedAt = (now: string) => (vi.setSystemTime(now), initialCategory(menu, null)?.name);
  expect([openedAt('2026-12-24T10:00-05:00'), openedAt('2026-12-24T12:00-05:00')]).toEqual(['Eggs', 'Soups']);
  const gifts = new Menu({ categories: [{ id: 1, name: 'Cards', ...hidden }] } as object);
  // With no listed category, the first one of the menu opens even though it is hidden.
  expect(initialCategory(gifts, null)?.name).toBe('Cards');
});
