import { OptionGroup } from '../models/option-group.model';

/** The limits of a group. A number of 0 means that the limit isn't set. */
export type GroupLimits = Pick<
  OptionGroup,
  | 'mandatory'
  | 'minselects'
  | 'maxselects'
  | 'supportschoicequantities'
  | 'choicequantityincrement'
  | 'minchoicequantity'
  | 'maxchoicequantity'
  | 'minaggregatequantity'
  | 'maxaggregatequantity'
>;

/** The state of an option. */
export interface Choice {
  selected: boolean;
  quantity: number;
}

export const NOT_CHOSEN: Choice = { selected: false, quantity: 0 };

/** Why a group's choices can't be ordered. */
export type GroupErrors = Partial<
  Record<
    | 'noSelection'
    | 'minSelects'
    | 'maxSelects'
    | 'maxChoiceQuantity'
    | 'minChoiceQuantity'
    | 'maxAggregateQuantity'
    | 'minAggregateQuantity',
    true
  >
>;

export const isChosen = ({ selected, quantity }: Choice) => selected || quantity > 0;

export const isCounted = ({ supportschoicequantities }: GroupLimits) => supportschoicequantities > 0;

export const isRequired = ({ mandatory, minselects }: Pick<GroupLimits, 'mandatory' | 'minselects'>) =>
  !!mandatory || minselects > 0;

/** The smallest quantity of a selected option. */
export const leastOf = (group: GroupLimits) => (isCounted(group) ? Math.max(1, group.minchoicequantity || 0) : 1);

/** Whether a new choice replaces the old one, as in a mandatory group without quantities and other limits. */
export const takesOne = (group: GroupLimits) =>
  group.maxselects === 1 ||
  (!!group.mandatory && !isCounted(group) && !(group.minselects > 1) && !(group.maxselects > 1));

const limit = (maximum: number) => (maximum > 0 ? maximum : Infinity);

export const totalOf = (choices: Choice[]) => choices.reduce((sum, { quantity }) => sum + quantity, 0);

export const hasTooMany = ({ maxselects }: GroupLimits, choices: Choice[]) =>
  choices.filter(isChosen).length > limit(maxselects);

/** Whether the maximum number of options is chosen, and a new choice doesn't replace the old one. */
export const isFull = (group: GroupLimits, choices: Choice[]) =>
  !takesOne(group) && choices.filter(isChosen).length >= limit(group.maxselects);

export const hasTooMuch = (group: GroupLimits, choices: Choice[]) =>
  choices.some(({ quantity }) => quantity > limit(group.maxchoicequantity)) ||
  totalOf(choices) > limit(group.maxaggregatequantity);

/** Returns the errors in a group's choices, or `null`. Optional groups have no errors. */
export function errorsOf(group: GroupLimits, choices: Choice[]): GroupErrors | null {
  if (!isRequired(group)) return null;
  const count = choices.filter(isChosen).length;
  const total = totalOf(choices);
  const some = (test: (quantity: number) => boolean) => choices.some(({ quantity }) => test(quantity));
  const counted = isCounted(group);
  const checks: Record<keyof GroupErrors, boolean> = {
    noSelection: !count,
    minSelects: group.minselects > 1 && count < group.minselects,
    maxSelects: hasTooMany(group, choices),
    maxChoiceQuantity: counted && some((quantity) => quantity > limit(group.maxchoicequantity)),
    minChoiceQuantity: counted && some((quantity) => quantity > 0 && quantity < group.minchoicequantity),
    maxAggregateQuantity: counted && total > limit(group.maxaggregatequantity),
    minAggregateQuantity: counted && total < group.minaggregatequantity,
  };
  const failed = Object.entries(checks).filter(([, isWrong]) => isWrong);
  return failed.length ? Object.fromEntries(failed.map(([name]) => [name, true])) : null;
}

/** How many options a guest can choose, for labels. */
export function mostOf(group: GroupLimits, optionCount: number): number {
  if (group.maxselects > 0) return group.maxselects;
  if (takesOne(group)) return 1;
  return group.maxaggregatequantity > 0 ? group.maxaggregatequantity : optionCount;
}

/** Returns the chosen options as texts: "Bacon", "2 x Cheddar". */
export const summaryOf = (options: (Choice & { name: string })[]) =>
  options.filter(isChosen).map(({ name, quantity }) => (quantity > 1 ? `${quantity} x ${name}` : name));
