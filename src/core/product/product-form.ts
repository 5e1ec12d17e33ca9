import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { findProductByProperty } from '../models/menu-lookups';
import { ProductAddRule } from '../models/metadata.model';
import { Product } from '../models/product.model';
import { AddMethod } from '../state/add-method';
import { Dispatched } from '../state/dispatcher';
import { AddedToBasketEvent } from '../state/event.models';
import { Logger } from '../util/logger.service';
import { toUSD } from '../util/number';
import { missingQuantity, ruleFor } from './product-companions';
import { choicesOf, costOfChoices } from './product-configuration';
import { CostAndCalories, ModifierFormValue } from './product-form-groups';
import { ProductFormRules } from './product-form-rules.base';

interface AddOptions {
  /** Has the platform check the bag afterwards. */
  validate?: boolean;
  /** Where the guest added it, for the reports. */
  addMethod?: AddMethod;
}

const logger = new Logger('ProductForm');

/**
 * All choices for one product, and the one place of the rules for them. Screens show its controls and change them; the last
 * layer prices what is chosen and puts it into the bag.
 */
export class ProductForm extends ProductFormRules {
  /** Why the first of two tries to add the product failed. */
  autoAddFail: unknown = null;

  /** What one item costs with its choices, whatever its quantity. */
  async calculateCostAndCalories(): Promise<CostAndCalories> {
    const { cost, basecalories, maxcalories } = this.categoryProduct;
    const choices = costOfChoices(this.productFormGroup.value.modifiers);
    return new CostAndCalories({
      cost: toUSD((cost || 0) + choices.cost),
      baseCalories: (basecalories || 0) + choices.baseCalories,
      maxCalories: (maxcalories || basecalories || 0) + choices.maxCalories,
    });
  }

  /** Adds the product, or changes the line that is edited. Fails only when that did; what follows an add is logged. */
  async addToBag({ validate = false, addMethod }: AddOptions = {}): Promise<Dispatched<Basket> | undefined> {
    const { actions } = this.services;
    const line = this.buildLine();
    if (this.basketProduct) return actions.updateInBasket([line], validate);
    let added: Dispatched<Basket> | undefined;
    try {
      added = await actions.addToBasket([line], null, validate);
    } catch (failure) {
      return this.addWithDefaults(failure);
    }
    return added && ((await this.followUp(line, added.payload, addMethod)) ?? added);
  }

  /** Appends what is chosen in these groups to the line. */
  buildBasketOptions(groups: ModifierFormValue[], line: BasketProduct): BasketProduct {
    line.choices.push(...choicesOf(groups));
    return line;
  }

  createBasketProduct({ productid, quantity, choices = [] }: ProductAddRule): BasketProduct {
    return new BasketProduct({
      productid,
      quantity,
      choices: choices.map((choice) => ({ choiceid: choice.choiceid, quantity: choice.quantity })),
    });
  }

  private buildLine(): BasketProduct {
    const { quantity, specialinstructions, recipient, modifiers } = this.productFormGroup.value;
    const { id } = this.basketProduct ?? this.categoryProduct;
    const productid = this.basketProduct?.productId ?? this.categoryProduct.id;
    const line = new BasketProduct({ id, productid, quantity, specialinstructions, recipient });
    return this.buildBasketOptions(modifiers, line);
  }

  /** One more try for a product that may be added with its defaults, when its options were never loaded. */
  private async addWithDefaults(failure: unknown): Promise<Dispatched<Basket> | undefined> {
    const { categoryProduct, productFormGroup, autoAddFail } = this;
    const { quantity, recipient, specialinstructions, modifiers } = productFormGroup.value;
    const isWithoutOptions = !modifiers.length && !autoAddFail && categoryProduct.canAutoApply();
    const groups = isWithoutOptions ? await this.optionsOf(categoryProduct).catch(() => []) : [];
    if (!groups.length) throw failure;
    this.autoAddFail = failure;
    this.productForm(categoryProduct, groups);
    this.productFormGroup.patchValue({ quantity, recipient, specialinstructions });
    return this.addToBag();
  }

  /** The item is in the bag: whatever fails now must not make anyone add it again. */
  private async followUp(line: BasketProduct, basket: Basket, addMethod?: AddMethod) {
    try {
      const { events, products } = this.services;
      const basketProduct = products.findProduct(line, basket.products);
      if (!basketProduct) return undefined;
      events.addedToBasket([
        new AddedToBasketEvent({ categoryProduct: this.categoryProduct, basketProduct, addMethod }),
      ]);
      return await this.addCompanions(basket);
    } catch (failure) {
      logger.error('The item was added, but not all that follows', failure);
      return undefined;
    }
  }

  /** Adds what comes along with the product, as far as the bag lacks it. */
  private async addCompanions(basket: Basket): Promise<Dispatched<Basket> | undefined> {
    const rules = this.categoryProduct.productAddRules ?? [];
    const adding = rules.flatMap((rule) => {
      const product = findProductByProperty('chainproductid', rule.chainproductid, this.menu);
      return rule.chainproductid && rule.quantity && product ? [this.addCompanion(product, rule, basket)] : [];
    });
    if (!adding.length) return undefined;
    for (const { reason } of (await Promise.allSettled(adding)) as Partial<PromiseRejectedResult>[]) {
      if (reason) logger.error('A companion was not added', reason);
    }
    return this.services.actions.getBasket(true);
  }

  private async addCompanion(product: Product, companion: ProductAddRule, basket: Basket): Promise<void> {
    const { actions, products } = this.services;
    const rule = ruleFor(product, companion, await this.optionsOf(product));
    const quantity = missingQuantity(rule, products.findProductInstancesInBasket(product, basket));
    if (quantity > 0) await actions.addToBasket([this.createBasketProduct(new ProductAddRule({ ...rule, quantity }))]);
  }

  /** Not into the store: the product page would take them for its own. */
  private optionsOf(product: Product) {
    return this.services.actions.getModifiers(this.menu?.restaurant, product, { store: false });
  }
}
