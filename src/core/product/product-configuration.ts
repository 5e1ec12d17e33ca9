import { BasketChoice } from '../models/basket-product.model';
import { hasMetadata } from '../models/menu-metadata';
import { Product } from '../models/product.model';
import { toUSD } from '../util/number';
import { isChosen } from './option-rules';
import { CostAndCalories, ModifierFormValue, OptionFormValue } from './product-form-groups';

/** Returns the chosen options, each before the chosen ones below it. */
export function chosenOptions(groups: ModifierFormValue[]): { option: OptionFormValue; group: ModifierFormValue }[] {
  return groups.flatMap((group) =>
    group.options.filter(isChosen).flatMap((option) => [{ option, group }, ...chosenOptions(option.modifiers)]),
  );
}

/**
 * Returns the price and calories of one item with its options. Half a side dish has the full `cost`, but half the
 * calories. If `countsOptionCalories` is `false`, the calories are only the product's own.
 */
export function costOfItem(
  { cost, basecalories, maxcalories }: Pick<Product, 'cost' | 'basecalories' | 'maxcalories'>,
  groups: ModifierFormValue[],
  { countsOptionCalories = true } = {},
): CostAndCalories {
  const sum = new CostAndCalories({
    cost: cost || 0,
    baseCalories: basecalories || 0,
    maxCalories: maxcalories || basecalories || 0,
  });
  for (const { option, group } of chosenOptions(groups)) {
    const quantity = option.quantity || 1;
    sum.cost += quantity * (option.cost || 0);
    if (!countsOptionCalories) continue;
    const portion = hasMetadata(group, 'sides', 'half-whole') ? quantity / 2 : quantity;
    sum.baseCalories += portion * (option.basecalories || 0);
    sum.maxCalories += portion * (option.maxcalories || option.basecalories || 0);
  }
  sum.cost = toUSD(sum.cost);
  return sum;
}

/** Converts the choices for a line of the basket. */
export const choicesOf = (groups: ModifierFormValue[]): BasketChoice[] =>
  chosenOptions(groups).map(
    ({ option }) => new BasketChoice({ choiceid: option.id, quantity: Math.max(1, option.quantity) }),
  );
