import { BasketProduct } from '../models/basket-product.model';
import { findOptionByProperty } from '../models/menu-lookups';
import { ProductAddRule, ProductAddRuleChoice } from '../models/metadata.model';
import { OptionGroup } from '../models/option-group.model';
import { Product } from '../models/product.model';

/**
 * Adds the restaurant's ids to the rule for a companion, a product that is added together with another one. Leaves out
 * choices that the companion no longer has.
 */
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

/** Returns how many companions are missing; `lines` are their lines in the basket. Negative if there are too many. */
export function missingQuantity({ quantity, choices = [] }: ProductAddRule, lines: BasketProduct[]): number {
  const alike = lines.filter((line) =>
    choices.every(({ choiceid }) => line.choices.some((choice) => choice.choiceid === choiceid)),
  );
  return alike.reduce((missing, line) => missing - line.quantity, quantity);
}
