/*
 * Converts basket lines into the lines of a response, and checks requested lines against the menu.
 * Both rely on `optionsOf`, which flattens a product's nested option groups into one map. The
 * check goes from the product to its quantity, its options and then the rules of each group, and
 * stops at the first problem. That problem is returned as a text, not thrown.
 */
import { cents, sum } from '../ground/money';
import type { Line, Option, OptionGroup } from '../ground/records';
import type { BasketLine, LineInput } from '../ground/state';
import { optionGroupsOf, productById } from '../menu/menu';
import { readProductId } from '../menu/menu-ids';
import { TEST_KITCHEN, type ProductFaults } from '../menu/test-kitchen.data';

/**
 * Faults are looked up by product name, so products with the same name share them. The empty
 * object lets callers destructure the result even if the product is unknown.
 */
export const faultsOf = ({ productid }: { productid: number }): ProductFaults =>
  TEST_KITCHEN[productById(productid)?.name ?? ''] ?? {};

/** The line for a response, with names, prices and the order of its options from the menu. */
export function lineOf(line: BasketLine): Line {
  const product = productById(line.productid);
  const quantities = new Map(line.choices.map(({ choiceid, quantity }) => [choiceid, quantity]));
  // Filtering the menu's options, instead of looking up each choice, puts the choices in menu
  // order. A choice that the menu no longer has is dropped, along with its price.
  const chosen = [...optionsOf(line.productid)].filter(([id]) => quantities.has(id));
  const choices = chosen.map(([id, { option, depth }], index) => ({
    choiceid: id,
    optionid: id,
    name: option.name,
    quantity: quantities.get(id)!,
    price: option.cost,
    indent: depth,
    metric: index + 1,
  }));
  // Extras belong to one unit. A product at 5 with two extras at 0.50 costs 6 per unit, so a
  // quantity of 3 totals 18.
  const extras = sum(choices.map(({ price, quantity }) => price * quantity));
  const costperproduct = cents((product?.cost ?? 0) + extras);
  return {
    id: line.id,
    productid: line.productid,
    productId: line.productid,
    name: product?.name ?? '',
    slug: product?.slug ?? '',
    quantity: line.quantity,
    totalcost: cents(costperproduct * line.quantity),
    costperproduct,
    specialinstructions: line.specialinstructions ?? '',
    recipient: line.recipient ?? '',
    status: null,
    disabled: isOffSale(line),
    choicecustomfields: [],
    choices,
  };
}

/**
 * A product that is not on the menu counts as off sale.
 */
export const isOffSale = ({ productid }: { productid: number }) =>
  productById(productid)?.availability.isdisabled ?? true;

/** All options of a product by id, in the menu's order. Nested options follow the one that contains them. */
export function optionsOf(productid: number) {
  const options = new Map<number, { option: Option; depth: number }>();
  const walk = (groups: OptionGroup[], depth: number) => {
    for (const option of groups.flatMap(({ options }) => options)) {
      // The option is stored before the walk goes deeper, and a `Map` keeps insertion order, so a
      // parent precedes its nested options.
      options.set(option.id, { option, depth });
      walk(option.modifiers, depth + 1);
    }
  };
  walk(optionGroupsOf(productid) ?? [], 0);
  return options;
}

/** Checks a line's product, quantity and options. Returns the problem, or `null`. */
export function problemOf(line: LineInput, vendorid: number): string | null {
  const product = productById(line.productid);
  // A product id contains its store, so an existing product of another restaurant is refused too.
  if (!product || readProductId(line.productid).storeId !== vendorid)
    return 'This item is not sold at this restaurant.';
  const { name, minimumquantity, maximumquantity } = product;
  if (isOffSale(line)) return `${name} is sold out.`;
  // Without limits on the menu, 1 to 100 units are allowed.
  const [least, most] = [minimumquantity ?? 1, maximumquantity ?? 100];
  if (!(Number.isInteger(line.quantity) && line.quantity >= least && line.quantity <= most))
    return `Choose ${least} to ${most} of ${name}.`;
  const options = optionsOf(line.productid);
  // Must come before the check of the groups, which looks only at options it finds in them and
  // would not notice an unknown id.
  if (line.choices.some(({ choiceid }) => !options.has(choiceid))) return `${name} has no such option.`;
  const chosen = new Map(line.choices.map(({ choiceid, quantity }) => [choiceid, quantity]));
  return groupProblem(optionGroupsOf(line.productid) ?? [], chosen);
}

/** Checks the groups of the product, and those nested in chosen options. */
function groupProblem(groups: OptionGroup[], chosen: Map<number, number>): string | null {
  for (const group of groups) {
    const picked = group.options.filter(({ id }) => chosen.has(id));
    // The order decides which message is returned when several rules are broken. The recursion
    // enters only picked options, so a mandatory group inside an option applies only once that
    // option is chosen.
    const problem =
      selectionProblem(group, picked) ??
      quantityProblem(group, picked, chosen) ??
      groupProblem(
        picked.flatMap(({ modifiers }) => modifiers),
        chosen,
      );
    if (problem) return problem;
  }
  return null;
}

function selectionProblem({ mandatory, minselects, maxselects, description }: OptionGroup, picked: Option[]) {
  const soldOut = picked.find(({ availability }) => availability.isdisabled);
  if (soldOut) return `${soldOut.name} is sold out.`;
  // A mandatory group needs at least one option, even if its `minselects` is 0.
  if (mandatory && picked.length < Math.max(1, minselects)) return `Please make a selection for ${description}.`;
  // A `maxselects` of 0 sets no limit.
  if (maxselects && picked.length > maxselects) return `${description}: no more than ${maxselects}.`;
  return null;
}

/** Without `supportschoicequantities`, the maximum of each option is 1. */
function quantityProblem(group: OptionGroup, picked: Option[], chosen: Map<number, number>) {
  const quantities = picked.map(({ id }) => chosen.get(id) ?? 0);
  const total = sum(quantities);
  const most = group.supportschoicequantities ? group.maxchoicequantity : 1;
  // `||` makes a limit of 0 mean no limit, just like `null`. With `??`, a limit of 0 would refuse
  // every positive quantity.
  const within = (value: number, least: number | null, limit: number | null) =>
    value >= (least ?? 0) && value <= (limit || Infinity);
  // The limits on the total are skipped when it is 0, so an optional group without any choice
  // passes even if it has a minimum.
  const fits =
    quantities.every((quantity) => Number.isInteger(quantity) && within(quantity, group.minchoicequantity, most)) &&
    (!total || within(total, group.minaggregatequantity, group.maxaggregatequantity));
  return fits ? null : `${group.description}: that quantity is not possible.`;
}
