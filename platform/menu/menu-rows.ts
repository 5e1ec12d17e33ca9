import type { OptionGroup } from '../ground/records';

/** The shorthand in which the sample menu is written down; `menu-records.ts` turns its rows into the records of the wire. */

/** One number, a range, or null where none is given. */
export type Calories = number | [number, number] | null;

/** Metadata as a record; a key occurs once on each thing. */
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
  /** The same in every restaurant; begins with the category's id. */
  id: number;
  name: string;
  text: string;
  cost: number;
  calories: Calories;
  picture?: string;
  /** Allergens, "Milk, Wheat". */
  contains?: string;
  protein?: number;
  marks?: Marks;
  groups?: GroupRow[];
  /** The combo that is offered beside it. */
  combo?: number;
  /** Hand-off modes in which it cannot be ordered. */
  notFor?: string[];
  /** How many one basket takes. */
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

/** One must be chosen; one or none; as many as wanted; up to two. */
export const ONE: Rule = { mandatory: true, minselects: 1, maxselects: 1 };
export const ONE_OR_NONE: Rule = { maxselects: 1 };
export const ANY: Rule = {};
export const UP_TO_TWO: Rule = { maxselects: 2 };

/** The three other ways in which a menu says "choose one". */
export const RADIO_WITHOUT_LIMITS: Rule = { mandatory: true };
export const RADIO_NOT_REQUIRED: Rule = { minselects: 1, maxselects: 1 };
export const RADIO_WITHOUT_MINIMUM: Rule = { mandatory: true, maxselects: 1 };

/** Options with quantities: so many of each, at least and at most so many in all, from so many different ones. */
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
/** One card for the group, its choices in a modal. */
export const MODAL: Marks = { layout: 'render-children-modal' };
/** One card for each option. */
export const CARDS: Marks = { ...MODAL, display: 'hidden' };
/** One card for each option, behind which the first option below it is edited. */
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

/** The same options with those named chosen from the start, and only those. */
export const chosen = (options: OptionRow[], ...names: string[]): OptionRow[] =>
  options.map((row) => ({ ...row, chosen: names.includes(row.name) }));
