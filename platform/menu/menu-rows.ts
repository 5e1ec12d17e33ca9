import type { OptionGroup } from '../ground/records';

/** The short notation of the sample menu. `menu-records.ts` converts its rows to the records that are sent. */

/** A number, a range, or `null` if unknown. */
export type Calories = number | [number, number] | null;

/** Metadata as a record of keys and values. */
export type Marks = Record<string, string>;

export interface OptionRow {
  name: string;
  cost: number;
  calories: Calories;
  chosen?: boolean;
  picture?: string;
  marks?: Marks;
  groups?: GroupRow[];
}

export interface GroupRow {
  name: string;
  rule: Rule;
  options: OptionRow[];
  marks?: Marks;
  picture?: string;
  hint?: string;
}

export interface ProductRow {
  /** The chain-wide id, which is the same in all restaurants. Begins with the category's id. */
  id: number;
  name: string;
  text: string;
  cost: number;
  calories: Calories;
  picture?: string;
  /** Allergens, such as "Milk, Wheat". */
  contains?: string;
  protein?: number;
  marks?: Marks;
  groups?: GroupRow[];
  /** Chain-wide id of the product's combo. */
  combo?: number;
  /** Hand-off modes in which the product cannot be ordered. */
  notFor?: string[];
  /** Maximum per basket. */
  most?: number;
}

export interface CategoryRow {
  id: number;
  name: string;
  text: string;
  picture?: string;
  marks?: Marks;
  products: ProductRow[];
}

export type Rule = Partial<Omit<OptionGroup, 'id' | 'description' | 'explanationtext' | 'metadata' | 'options'>>;

export const ONE: Rule = { mandatory: true, minselects: 1, maxselects: 1 };
export const ONE_OR_NONE: Rule = { maxselects: 1 };
export const ANY: Rule = {};
export const UP_TO_TWO: Rule = { maxselects: 2 };

/** Three other rules that also mean "choose one". */
export const RADIO_WITHOUT_LIMITS: Rule = { mandatory: true };
export const RADIO_NOT_REQUIRED: Rule = { minselects: 1, maxselects: 1 };
export const RADIO_WITHOUT_MINIMUM: Rule = { mandatory: true, maxselects: 1 };

/** Options with quantities: up to `each` of one, `least` to `most` in total, of up to `different` options (0: any). */
export const counted = (each: number, least: number, most: number, different = 0): Rule => ({
  mandatory: least > 0,
  minselects: least > 0 ? 1 : 0,
  maxselects: different,
  supportschoicequantities: true,
  choicequantityincrement: 1,
  minchoicequantity: 0,
  maxchoicequantity: each,
  minaggregatequantity: least,
  maxaggregatequantity: most,
});

export const SIZE_BUTTONS: Marks = { 'group-top': 'true', 'pill-layout': 'true' };
/** One card for the group. Its options open in a dialog. */
export const MODAL: Marks = { layout: 'render-children-modal' };
/** One card for each option. */
export const CARDS: Marks = { ...MODAL, display: 'hidden' };
/** One card for each option. It edits the groups of the first nested option. */
export const AMOUNT_CARDS: Marks = { ...MODAL, display: 'super-hidden' };

export function option(
  name: string,
  cost = 0,
  calories: Calories = null,
  picture?: string,
  more: Partial<OptionRow> = {},
): OptionRow {
  return { name, cost, calories, picture, ...more };
}

/** The same products, which the search also finds by the word `tag`. */
export const tagged = (tag: string, products: ProductRow[]): ProductRow[] =>
  products.map((row) => ({ ...row, marks: { ...row.marks, 'ordering-tag': tag } }));

/** The same options, of which only `names` are chosen by default. */
export const chosen = (options: OptionRow[], ...names: string[]): OptionRow[] =>
  options.map((row) => ({ ...row, chosen: names.includes(row.name) }));
