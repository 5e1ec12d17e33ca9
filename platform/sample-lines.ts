/*
 * Turns short sample lines, which name a product and some options, into full basket lines. Options
 * are first picked as a tree that follows the nested groups of the menu, then flattened into the
 * list of choices that a line needs.
 */
import type { Option, OptionGroup } from './ground/records';
import type { LineInput } from './ground/state';
import type { SampleLine } from './members/members.data';
import { optionGroupsOf } from './menu/menu';
import { productIdAt } from './menu/menu-ids';

export interface Picked {
  option: Option;
  quantity: number;
  inside: Picked[];
}

/** Chooses options in each group: those in `names`, else the defaults, else the first if one is required. */
export function pickOptions(groups: OptionGroup[], names: string[] = []): Picked[] {
  return groups.flatMap((group) => {
    const named = group.options.filter(({ name }) => names.includes(name));
    const usual = group.options.filter(({ isdefault }) => isdefault);
    const first = group.mandatory ? group.options.slice(0, 1) : [];
    // Takes the first list that isn't empty. An optional group without a match or default
    // contributes nothing.
    const options = [named, usual, first].find(({ length }) => length) ?? [];
    // Spreads the required minimum over the chosen options, rounded up: a minimum of 5 with 2
    // options gives 3 of each. Without options the result goes unused.
    const quantity = Math.max(1, Math.ceil((group.minaggregatequantity ?? 0) / options.length));
    // The same names apply at every depth, so a name can match a nested option too.
    return options.map((option) => ({ option, quantity, inside: pickOptions(option.modifiers, names) }));
  });
}

export const productAt = (vendorid: number, { product }: SampleLine) => productIdAt(vendorid, product);

export function lineFor(vendorid: number, line: SampleLine): LineInput {
  const productid = productAt(vendorid, line);
  // Lists an option directly before the ones inside it. Nested quantities are taken as they are,
  // not multiplied by the outer one.
  const flat = (picked: Picked[]): LineInput['choices'] =>
    picked.flatMap(({ option, quantity, inside }) => [{ choiceid: option.id, quantity }, ...flat(inside)]);
  return {
    productid,
    quantity: line.quantity ?? 1,
    choices: flat(pickOptions(optionGroupsOf(productid) ?? [], line.with)),
  };
}
