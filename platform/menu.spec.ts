/*
 * Checks the sample menu data as the app would receive it, mainly through the menu of restaurant
 * 101. The products, groups and options are flattened once at the top, nested groups included, and
 * the tests only read these shared lists. The first block checks ids, default orders, pictures,
 * metadata and option rules, so that the sample data keeps covering each listed case. The second
 * block compares the menus of single restaurants. Many checks collect what fails and expect an
 * empty list, so that a failure names the culprits.
 */
import { existsSync } from 'node:fs';

import { describe, expect, test } from 'vitest';

import { problemOf } from './baskets/lines';
import type { Metadata, Option, OptionGroup } from './ground/records';
import { menuOf, optionGroupsOf, productById } from './menu/menu';
import { TEST_KITCHEN } from './menu/test-kitchen.data';
import { lineFor } from './sample-lines';

const menu = menuOf(101)!;
/**
 * Single-use items are kept apart from the regular categories in the menu, so they are added here
 * to be tested as well.
 */
const categories = [...menu.categories, ...menu.singleusecategories];
const products = categories.flatMap((category) => category.products);

/** All groups, including nested ones. */
const groupsIn = (groups: OptionGroup[]): OptionGroup[] =>
  groups.flatMap((group) => [group, ...groupsIn(group.options.flatMap(({ modifiers }) => modifiers))]);
/**
 * `optionGroupsOf` returns the top level, and `groupsIn` adds the groups inside each option at any
 * depth.
 */
const groupsOf = (productId: number) => groupsIn(optionGroupsOf(productId)!);
const groups = products.flatMap(({ id }) => groupsOf(id));
const options = groups.flatMap((group) => group.options);

/**
 * Without a value, the key alone is enough. With one, key and value must match in the same entry.
 */
const has = (metadata: Metadata[], key: string, value?: string) =>
  metadata.some((entry) => entry.key === key && (value === undefined || entry.value === value));

describe('the sample menu', () => {
  test('gives every product, group and option a unique id, and finds products by it', () => {
    // A Set drops duplicates, so its size equals the length of the list only if no id occurs
    // twice.
    expect(new Set(products.map(({ id }) => id)).size).toBe(products.length);
    expect(new Set([...groups, ...options].map(({ id }) => id)).size).toBe(groups.length + options.length);
    for (const product of products) expect(productById(product.id)).toEqual(product);
    // Each option must point back to the group that contains it, nested groups included.
    expect(groups.every(({ id, options: inside }) => inside.every((option) => option.optiongroup_id === id))).toBe(
      true,
    );
  });

  test('lets every product be ordered with its default options', () => {
    // `lineFor` gets no choices here, so this also fails when a required group lacks a default
    // option.
    const problems = products.map(({ chainproductid }) => problemOf(lineFor(101, { product: chainproductid }), 101));
    expect(problems.filter((problem) => problem)).toEqual([]);
    // A maximum of 0 would allow any quantity.
    const counted = groups.filter(({ supportschoicequantities }) => supportschoicequantities);
    // Both limits must be set and above 0: 5 and 10 pass, while null or 0 for either fails.
    expect(counted.every(({ maxchoicequantity: each, maxaggregatequantity: all }) => each && all)).toBe(true);
  });

  test('shows pictures that exist', () => {
    const named = [...categories, ...products].flatMap(({ images }) => images.map(({ filename }) => filename));
    const onCards = [...groups, ...options].flatMap(({ metadata }) =>
      metadata.filter(({ key }) => key === 'modifier-image').map(({ value }) => value.split('/').at(-1)!),
    );
    // File names are resolved against the `images` folder next to this spec. Metadata holds whole
    // paths, so they are cut to their last part first.
    const missing = [...named, ...onCards].filter((file) => !existsSync(new URL(`images/${file}`, import.meta.url)));
    expect(missing).toEqual([]);
  });

  test.each([
    ['product', 'pdp-layout', ['product_image_left', 'product_image_top', 'modal']],
    ['product', 'pdp-form', ['accordion']],
    ['product', 'featured', ['true']],
    ['product', 'display', ['featured']],
    ['product', 'is-specials', ['true']],
    ['product', 'auto-add', ['true', 'false']],
    ['product', 'product-type', ['exclusive']],
    ['product', 'nutritional-icon-1', ['vegan', 'vegetarian', 'gluten-free']],
    ['product', 'seasonal-icon', ['yes']],
    ['category', 'auto-add', ['true']],
    ['category', 'hidden', ['true']],
    ['category', 'display', ['hidden']],
    ['category', 'layout', ['show-products']],
    ['category', 'type', ['donations']],
    ['group', 'group-top', ['true']],
    ['group', 'pill-layout', ['true']],
    ['group', 'layout', ['render-children-modal', 'render-nested-options-as-sibling', 'render-option-as-child']],
    ['group', 'display', ['hidden', 'super-hidden']],
    ['group', 'label-override-1', ['First Side']],
    ['group', 'label-override-2', ['Second Side']],
    ['group', 'sides', ['half-whole', 'half-side']],
    ['group', 'distribute', ['auto']],
  ])('marks some %s with %s', (kind, key, values) => {
    const things = { product: products, category: categories, group: groups }[kind]!;
    // Each value needs at least one match, though not all on the same item. The value is passed as
    // the message, so a failure tells which one is missing.
    for (const value of values)
      expect(
        things.some(({ metadata }) => has(metadata, key, value)),
        value,
      ).toBe(true);
  });

  test.each([
    [products, 'product-add exclusive-description exclusive-order-time-info ordering-tag'],
    [products, 'featured-button-data flavor-preference-data roast-data nutritional-data allergen-data availability'],
    [products, 'freex x4 freexwy bogo bogo2forChoice bundle3 bundlenochoice'],
    [categories, 'availability icon-active icon-inactive uptox3'],
    [groups, 'modifier-image modifier-alt-text'],
    [options, 'modifier-image modifier-alt-text description nutritional-data allergen-data flavor-preference-data'],
  ])('uses further metadata keys, with valid lists (%#)', (things: { metadata: Metadata[] }[], keys) => {
    // The keys may be spread over different items, so the entries of all items are pooled before
    // the search.
    const entries = things.flatMap(({ metadata }) => metadata);
    expect(keys.split(' ').filter((key) => !has(entries, key))).toEqual([]);
    // These values are JSON inside a string. `-data` must end the key, while the other two words
    // may stand anywhere in it.
    const lists = entries.filter(({ key }) => /-data$|availability|product-add/.test(key));
    for (const { value } of lists) expect(() => JSON.parse(value)).not.toThrow();
  });

  test('has every kind of option group', () => {
    type Kind = (group: OptionGroup) => boolean;
    // Builds a check for groups that count chosen options. Joined to text, a required single
    // choice reads `true,1,1`. A null limit joins as nothing, so it doesn't pass for 0.
    const rule =
      (mandatory: boolean, least: number, most: number): Kind =>
      (group) =>
        !group.supportschoicequantities &&
        [group.mandatory, group.minselects, group.maxselects].join() === [mandatory, least, most].join();
    // Builds a check for groups that count pieces: the most of one option, then the least and the
    // most in total. `counted(4, 2, 6)` means up to 4 of one dip, and 2 to 6 dips altogether.
    const counted =
      (each: number, least: number, most: number): Kind =>
      (group) =>
        [group.maxchoicequantity, group.minaggregatequantity, group.maxaggregatequantity].join() ===
        [each, least, most].join();
    const kinds: Record<string, Kind> = {
      'one required': rule(true, 1, 1),
      'one or none': rule(false, 0, 1),
      'radio without limits': rule(true, 0, 0),
      'radio not required': rule(false, 1, 1),
      'radio without minimum': rule(true, 0, 1),
      several: rule(false, 0, 0),
      'up to two': rule(false, 0, 2),
      'patties by the piece': counted(5, 0, 10),
      'two dips or more': counted(4, 2, 6),
      halves: counted(2, 2, 2),
      'shared out': counted(5, 5, 5),
      'hidden price': ({ description, options: inside }) => description === 'Hidden Prep' && inside[0].cost === 0.5,
    };
    // Lists the kinds that no group matches, so the name of a missing kind appears in the failure.
    expect(Object.keys(kinds).filter((kind) => !groups.some(kinds[kind]))).toEqual([]);

    // Counts the levels of options: 0 for an empty list, 1 for options without modifiers, 3 for an
    // option within an option within an option. The 0 also keeps `Math.max` from returning
    // -Infinity for an empty list.
    const depth = (inside: Option[]): number =>
      Math.max(0, ...inside.map(({ modifiers }) => 1 + depth(modifiers.flatMap((group) => group.options))));
    const accordion = products.filter(({ metadata }) => has(metadata, 'pdp-form', 'accordion'));
    expect(accordion.some(({ id }) => depth(optionGroupsOf(id)!.flatMap((group) => group.options)) >= 3)).toBe(true);
  });
});

describe('the menus of single restaurants', () => {
  const names = (storeId: number) =>
    menuOf(storeId)!.categories.flatMap((category) => category.products.map((p) => p.name));

  test('have their own products, prices and sold-out items', () => {
    // The number depends on the sample data, so it changes when a product is added to or removed
    // from only one of the two restaurants.
    expect(names(101).filter((name) => !names(105).includes(name))).toHaveLength(12);
    // The ids join restaurant and product: 1_051_604 is product 1604 in restaurant 105, which
    // doesn't have it.
    expect(productById(1_051_604)).toBeUndefined();
    expect(productById(1_091_706)).toMatchObject({ name: 'Iced Tea', availability: { isdisabled: true } });
    expect(productById(1_131_201)!.cost).toBe(7.14);
    // Both lists are sorted, because only the set of products counts and not their order.
    expect(names(114).sort()).toEqual(Object.keys(TEST_KITCHEN).sort());
  });
});
