/*
 * Builds the menu records of one restaurant from the shared rows. A category builds its products,
 * and a group builds its options, which build their nested groups in turn. The restaurant is
 * passed all the way down, since it decides the ids, the prices, the products left out and those
 * sold out. Pictures, facts and offers are first collected as plain key-value marks, and become
 * metadata entries only at the end.
 */
import { cents } from '../ground/money';
import type { Availability, Category, Image, Metadata, Option, OptionGroup, Product } from '../ground/records';
import type { MenuDifferences } from '../stores/stores.data';
import { productsByChainId, type ChainGroup, type ChainOption } from './menu-chain';
import { optionIdAt, productIdAt } from './menu-ids';
import type { Calories, CategoryRow, Marks, ProductRow } from './menu-rows';
import { OFFERS } from './offers.data';

/** A restaurant, and how its menu differs from the shared one. */
export interface MenuOwner extends MenuDifferences {
  id: number;
}

/** A path on this server. `sendFullAddresses` adds the origin to it in responses. */
export const PICTURES = '/stub/images/';

/**
 * Records get a copy of this, so changing the availability of one item doesn't change the others.
 */
const ON_SALE: Availability = { always: true, now: true, isdisabled: false };

/**
 * `Mac & Cheese` first becomes `mac-&-cheese`, then `mac--cheese` without the sign, so repeated
 * hyphens are joined only after that: `mac-cheese`.
 */
const slugOf = (name: string) =>
  name
    .toLowerCase()
    .replace(/\s+/g, '-')
    .replace(/[^\w-]/g, '')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '');

/**
 * `prices` is a factor: a cost of 5 with a factor of 1.1 passes 5.5 to `cents`.
 */
const priceAt = (shop: MenuOwner, cost: number) => cents(cost * shop.prices);

export function categoryOf(row: CategoryRow, shop: MenuOwner): Category {
  const icon = row.picture && `${PICTURES}${row.picture}.webp`;
  const icons: Marks = icon ? { 'icon-active': icon, 'icon-inactive': icon } : {};
  return {
    id: row.id,
    name: row.name,
    slug: slugOf(row.name),
    description: row.text,
    metadata: entriesOf({ ...row.marks, ...icons, ...offerMarks(row.id) }),
    images: imagesOf(row.picture),
    products: row.products
      .filter(({ id }) => !shop.without.includes(id))
      .map((product) => productOf(product, row, shop)),
  };
}

/**
 * A sold-out product stays in the menu, marked as disabled, while `categoryOf` leaves out the
 * products listed in `without`. Where marks share a key, those from offers win over facts, and
 * facts over the row's own.
 */
export function productOf(row: ProductRow, category: CategoryRow, shop: MenuOwner): Product {
  const isdisabled = shop.soldOut.includes(row.id);
  return {
    id: productIdAt(shop.id, row.id),
    chainproductid: row.id,
    category_id: category.id,
    name: row.name,
    slug: slugOf(row.name),
    description: row.text,
    cost: priceAt(shop, row.cost),
    ...caloriesOf(row.calories),
    minimumquantity: 1,
    maximumquantity: 20,
    maximumbasketquantity: row.most ?? null,
    availability: isdisabled ? { always: false, now: false, isdisabled } : { ...ON_SALE },
    unavailablehandoffmodes: row.notFor ?? [],
    menuitemlabels: [],
    images: imagesOf(row.picture),
    metadata: entriesOf({ ...row.marks, ...factMarks(row), ...offerMarks(row.id) }),
    ...(row.combo ? { gorvel: { upsell: [upsellOf(row.combo, shop)] } } : {}),
  };
}

function upsellOf(chainProductId: number, shop: MenuOwner) {
  // The combo's id must belong to a product that `menu-chain` has indexed. Otherwise the
  // destructuring throws.
  const { row, category } = productsByChainId.get(chainProductId)!;
  const filename = `${row.picture}.webp`;
  return {
    cta: 'Make It A Combo',
    product: {
      slug: slugOf(row.name),
      name: row.name,
      cost: priceAt(shop, row.cost),
      imagefilename: filename,
      categorymobileimagefilename: filename,
      category: { slug: slugOf(category.name) },
    },
  };
}

/**
 * The defaults describe an optional group without limits. The row's rule is spread after them, so
 * it needs to name only the fields that differ.
 */
export function groupOf({ id, row, options }: ChainGroup, shop: MenuOwner): OptionGroup {
  return {
    id: optionIdAt(shop.id, id),
    description: row.name,
    explanationtext: row.hint ?? null,
    mandatory: false,
    minselects: 0,
    maxselects: 0,
    supportschoicequantities: false,
    choicequantityincrement: null,
    minchoicequantity: null,
    maxchoicequantity: null,
    minaggregatequantity: null,
    maxaggregatequantity: null,
    ...row.rule,
    metadata: entriesOf({ ...pictureMarks(row), ...row.marks }),
    options: options.map((option) => optionOf(option, id, shop)),
  };
}

/**
 * `groupId` is the chain-wide id and gets the same conversion as in `groupOf`, so that the option
 * points to its group's id in this restaurant. Options are always on sale here, as `soldOut` is
 * applied to products only.
 */
function optionOf({ id, row, groups }: ChainOption, groupId: number, shop: MenuOwner): Option {
  return {
    id: optionIdAt(shop.id, id),
    optiongroup_id: optionIdAt(shop.id, groupId),
    chainoptionid: id,
    name: row.name,
    cost: priceAt(shop, row.cost),
    isdefault: !!row.chosen,
    ...caloriesOf(row.calories),
    availability: { ...ON_SALE },
    metadata: entriesOf({ ...pictureMarks(row), ...row.marks }),
    images: [],
    modifiers: groups.map((nested) => groupOf(nested, shop)),
  };
}

const entriesOf = (marks: Marks): Metadata[] => Object.entries(marks).map(([key, value]) => ({ key, value }));

const pictureMarks = ({ name, picture }: { name: string; picture?: string }): Marks =>
  picture ? { 'modifier-image': `${PICTURES}${picture}.webp`, 'modifier-alt-text': name } : {};

/**
 * The same file is listed once for each of three places in the app, and an item without a picture
 * gets an empty list.
 */
const imagesOf = (picture?: string): Image[] =>
  picture
    ? ['desktop-customize', 'desktop-menu', 'mobile-webapp-menu'].map((groupname) => ({
        groupname,
        filename: `${picture}.webp`,
        url: null,
      }))
    : [];

function caloriesOf(calories: Calories) {
  // A pair such as [250, 400] gives a range, and a single 250 gives 250 with null as the maximum.
  const [basecalories, maxcalories] = Array.isArray(calories) ? calories : [calories, null];
  return { basecalories, maxcalories };
}

/** Metadata for the dialog with a product's details. */
function factMarks({ contains, protein }: ProductRow): Marks {
  // `milk, wheat` becomes a JSON list of two objects with a name each. The split needs a comma
  // followed by a space.
  return {
    ...(contains ? { 'allergen-data': JSON.stringify(contains.split(', ').map((name) => ({ name }))) } : {}),
    ...(protein ? { 'nutritional-data': JSON.stringify([{ name: 'Protein', value: `${protein} g` }]) } : {}),
  };
}

/** Metadata for the offers of a product or category: each `key`, and each `keyword` with the role of the item. */
function offerMarks(id: number): Marks {
  // Category and product ids go through the same comparison, so the two must not overlap.
  const marks: Marks = {};
  for (const { key, keyword, category, primary, conditional, override } of OFFERS) {
    // The first match decides: a category or primary item comes before an override, and an
    // override before a conditional item. If nothing matches, the role is falsy and the offer adds
    // no marks.
    const role =
      category === id || primary?.includes(id)
        ? 'primary_product'
        : override?.includes(id)
          ? 'primary_product override'
          : conditional?.includes(id) && 'conditional_product';
    // Offers that share a keyword write to the same entry, so the role from the later offer in the
    // table stays.
    if (key && keyword && role) Object.assign(marks, { [key]: 'true', [keyword]: role });
  }
  return marks;
}
