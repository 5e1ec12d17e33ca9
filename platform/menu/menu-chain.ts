/*
 * Gives every option and group of the shared menu a chain-wide id when the module loads, and
 * indexes the rows for later lookups. The Test Kitchen's categories are built first from its table
 * of faults, then they are numbered together with the regular and single-use categories. The maps
 * are filled once by the loop, and other modules build each restaurant's menu from them.
 */
import type { CategoryRow, GroupRow, OptionRow, ProductRow } from './menu-rows';
import { CATEGORIES, SINGLE_USE } from './menu.data';
import { TEST_KITCHEN, type ProductFaults } from './test-kitchen.data';

/** The Test Kitchen's menu. Each product is named after the failure it causes. */
export const testKitchen: CategoryRow[] = [
  testCategory(30, 'Refused at Checkout', ({ refused }) => !!refused),
  testCategory(31, 'Refused in the Bag', (faults) => !faults.refused && !isLate(faults)),
  testCategory(32, 'After the Order', isLate),
];

function isLate({ noRelease, noArrival, noCancel, goneOnceOrdered }: ProductFaults) {
  return !!(noRelease || noArrival || noCancel || goneOnceOrdered);
}

/**
 * Product ids follow from the category and the position: the third product of category 30 gets 30
 * * 100 + 2 + 1 = 3003. The order of the names in the table therefore decides the ids.
 */
function testCategory(id: number, name: string, holds: (faults: ProductFaults) => boolean): CategoryRow {
  const names = Object.keys(TEST_KITCHEN).filter((product) => holds(TEST_KITCHEN[product]));
  const product = (productName: string, index: number): ProductRow => ({
    id: id * 100 + index + 1,
    name: productName,
    text: 'For tests only. Tastes of trouble.',
    cost: 5,
    calories: 100,
    picture: 'unwrapped',
  });
  return {
    id,
    name,
    text: 'Everything here goes wrong on purpose.',
    picture: 'unwrapped',
    products: names.map(product),
  };
}

/**
 * A row with its chain-wide id, which is the same in all restaurants. A group used by several products gets an id for
 * each.
 */
export interface ChainGroup {
  id: number;
  row: GroupRow;
  options: ChainOption[];
}
export interface ChainOption {
  id: number;
  row: OptionRow;
  groups: ChainGroup[];
}

export const optionsByChainId = new Map<number, OptionRow>();
const groupsByProduct = new Map<ProductRow, ChainGroup[]>();
export const productsByChainId = new Map<number, { row: ProductRow; category: CategoryRow }>();
/**
 * The first id is 10001, so ids have the five digits that `optionIdAt` leaves room for. The
 * counter must be set before the loop below runs.
 */
let lastChainId = 10_000;

for (const category of [...CATEGORIES, ...SINGLE_USE, ...testKitchen]) {
  for (const row of category.products) {
    productsByChainId.set(row.id, { row, category });
    groupsByProduct.set(row, (row.groups ?? []).map(assignIds));
  }
}

/**
 * Numbers a group before its options, and an option before its nested groups. Ids follow the order
 * of the data, so a row inserted early shifts all later ids.
 */
function assignIds(row: GroupRow): ChainGroup {
  const group: ChainGroup = { id: ++lastChainId, row, options: [] };
  for (const optionRow of row.options) {
    const option = { id: ++lastChainId, row: optionRow, groups: (optionRow.groups ?? []).map(assignIds) };
    group.options.push(option);
    optionsByChainId.set(option.id, optionRow);
  }
  return group;
}

/**
 * The map is keyed by the row object itself, so a copy of a row finds no groups.
 */
export const groupsOf = (row: ProductRow) => groupsByProduct.get(row) ?? [];
