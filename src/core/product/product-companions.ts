import { BasketProduct } from '../models/basket-product.model';
import { findOptionByProperty } from '../models/menu-lookups';
import { ProductAddRule, ProductAddRuleChoice } from '../models/metadata.model';
import { OptionGroup } from '../models/option-group.model';
import { Product } from '../models/product.model';

/** The rule in the ids of this restaurant; a choice that the product no longer has is left out. */
export function ruleFor(product: Product, rule: ProductAddRule, groups: OptionGroup[]): ProductAddRule {
  const choices = (rule.choices ?? []).map((choice) => {
    const option = findOptionByProperty('chainoptionid', choice.chainchoiceid, groups);
    return new ProductAddRuleChoice({ ...choice, choiceid: option?.id ?? null });
  });
  return new ProductAddRule({
    ...rule,
    productid: product.id,
    choices: choices.filter(({ choiceid }) => choiceid !== null),
  });
}

/** How many are still to come along, when these lines of the product are in the bag already. */
export function missingQuantity({ quantity, choices = [] }: ProductAddRule, lines: BasketProduct[]): number {
  const alike = lines.filter((line) =>
    choices.every(({ choiceid }) => line.choices.some((choice) => choice.choiceid === choiceid)),
  );
  return alike.reduce((missing, line) => missing - line.quantity, quantity);
}
