import { OptionGroup } from '../models/option-group.model';

/** What a group allows. A limit of 0, or none, sets none. */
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

/** How an option stands. */
export interface Choice {
  selected: boolean;
  quantity: number;
}

/** Why a group can't be ordered as it stands. */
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

/** How much of an option the first tap takes: the platform refuses less than the minimum. */
export const leastOf = (group: GroupLimits) => (isCounted(group) ? Math.max(1, group.minchoicequantity || 0) : 1);

/** One choice takes the place of the other. A mandatory group that doesn't say how many it wants wants one. */
export const takesOne = (group: GroupLimits) =>
  group.maxselects === 1 ||
  (!!group.mandatory && !isCounted(group) && !(group.minselects > 1) && !(group.maxselects > 1));

const limit = (maximum: number) => (maximum > 0 ? maximum : Infinity);

export const totalOf = (choices: Choice[]) => choices.reduce((sum, { quantity }) => sum + quantity, 0);

export const hasTooMany = ({ maxselects }: GroupLimits, choices: Choice[]) =>
  choices.filter(isChosen).length > limit(maxselects);

/** No other option can be added. */
export const isFull = (group: GroupLimits, choices: Choice[]) =>
  !takesOne(group) && choices.filter(isChosen).length >= limit(group.maxselects);

export const hasTooMuch = (group: GroupLimits, choices: Choice[]) =>
  choices.some(({ quantity }) => quantity > limit(group.maxchoicequantity)) ||
  totalOf(choices) > limit(group.maxaggregatequantity);

/** What is wrong with a group's choices; null when nothing is. An optional group is never at fault. */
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

/** How many a guest may choose, for the labels. */
export function mostOf(group: GroupLimits, optionCount: number): number {
  if (group.maxselects > 0) return group.maxselects;
  if (takesOne(group)) return 1;
  return group.maxaggregatequantity > 0 ? group.maxaggregatequantity : optionCount;
}

/** What is chosen, as texts: "Bacon", "2 x Cheddar". */
export const summaryOf = (options: (Choice & { name: string })[]) =>
  options.filter(isChosen).map(({ name, quantity }) => (quantity > 1 ? `${quantity} x ${name}` : name));
