import { BasketChoice } from '../models/basket-product.model';
import { hasMetadata } from '../models/menu-metadata';
import { isChosen } from './option-rules';
import { CostAndCalories, ModifierFormValue, OptionFormValue } from './product-form-groups';

/** All that is chosen in these groups, at any depth: each option before what is chosen inside it. */
export function chosenOptions(groups: ModifierFormValue[]): { option: OptionFormValue; group: ModifierFormValue }[] {
  return groups.flatMap((group) =>
    group.options.filter(isChosen).flatMap((option) => [{ option, group }, ...chosenOptions(option.modifiers)]),
  );
}

/** What the choices add to the product's own cost and calories. Half a side has half the calories, but its own price. */
export function costOfChoices(groups: ModifierFormValue[]): CostAndCalories {
  const sum = new CostAndCalories();
  for (const { option, group } of chosenOptions(groups)) {
    const quantity = option.quantity || 1;
    const portion = hasMetadata(group, 'sides', 'half-whole') ? quantity / 2 : quantity;
    sum.cost += quantity * (option.cost || 0);
    sum.baseCalories += portion * (option.basecalories || 0);
    sum.maxCalories += portion * (option.maxcalories || option.basecalories || 0);
  }
  return sum;
}

/** The choices as the line of a bag carries them. */
export const choicesOf = (groups: ModifierFormValue[]): BasketChoice[] =>
  chosenOptions(groups).map(
    ({ option }) => new BasketChoice({ choiceid: option.id, quantity: Math.max(1, option.quantity) }),
  );
