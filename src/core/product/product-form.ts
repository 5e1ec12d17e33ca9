import { FormArray, ValueChangeEvent } from '@angular/forms';
import { Subscription } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import type { Texts } from '../i18n/texts';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { findProductByProperty } from '../models/menu-lookups';
import { hasMetadata, metadataValue } from '../models/menu-metadata';
import { Menu } from '../models/menu.model';
import { ProductAddRule } from '../models/metadata.model';
import { OptionGroup } from '../models/option-group.model';
import { Product } from '../models/product.model';
import { CoreEnvironment } from '../settings/core-environment';
import { ProductService } from '../shell/product.service';
import { AddMethod } from '../state/add-method';
import { Dispatched } from '../state/dispatcher';
import { EventStateActions } from '../state/event-state-actions.service';
import { AddedToBasketEvent } from '../state/event.models';
import { Logger } from '../util/logger.service';
import { settle } from './option-change';
import { errorsOf, isChosen, isFull, isRequired, mostOf, totalOf } from './option-rules';
import { missingQuantity, ruleFor } from './product-companions';
import { choicesOf, costOfItem } from './product-configuration';
import {
  CostAndCalories,
  ModifierFormGroup,
  ModifierFormValue,
  OptionFormGroup,
  ProductFormGroup,
  ProductFormNode,
} from './product-form-groups';
import { formGroupsOf, optionsAt } from './product-form-tree';

interface FormOptions {
  /** Holds later changes to the rules. */
  register?: boolean;
  /** The line of the bag that is edited. */
  basketProduct?: BasketProduct | null;
  menu?: Menu | null;
}

/** What `ProductFormService` hands to each form. */
export interface ProductFormServices {
  actions: AppStateActions;
  events: EventStateActions;
  products: ProductService;
  /** The texts of labels. */
  text: Texts;
}

interface AddOptions {
  /** Has the platform check the bag afterwards. */
  validate?: boolean;
  /** Where the guest added it, for the reports. */
  addMethod?: AddMethod;
}

const logger = new Logger('ProductForm');

/**
 * All choices for one product, and the one place of the rules for them. Screens show its controls and change them; it prices what
 * is chosen and puts it into the bag.
 */
export class ProductForm {
  categoryProduct!: Product;
  /** The line of the bag that is edited; null for a new item. */
  basketProduct: BasketProduct | null = null;
  menu: Menu | null = null;
  productFormGroup!: ProductFormGroup;
  /** Why the first of two tries to add the product failed. */
  autoAddFail: unknown = null;

  private subs = new Subscription();

  constructor(protected readonly services: ProductFormServices) {}

  /** Builds the form. */
  productForm(
    categoryProduct: Product,
    modifiers: OptionGroup[] | null | undefined,
    { register = false, basketProduct = null, menu = null }: FormOptions = {},
  ): void {
    Object.assign(this, { categoryProduct, basketProduct, menu });
    const groups = formGroupsOf(modifiers, basketProduct);
    const limits = { minchoicequantity: 1, maxchoicequantity: categoryProduct.maximumquantity || null };
    const line = {
      selected: true,
      quantity: basketProduct?.quantity ?? categoryProduct.minimumquantity,
      recipient: basketProduct?.recipient || null,
      specialinstructions: basketProduct?.specialinstructions ?? null,
    };
    this.productFormGroup = new ProductFormGroup(limits, line, groups);
    if (register) for (const option of groups.flatMap(optionsAt)) this.subs.add(this.watch(option));
  }

  /** Checks the groups of a product or option, or a group with its neighbours, and all that is chosen below them. */
  validate(control: ProductFormNode): void {
    if (!(control instanceof ModifierFormGroup)) return this.validateGroups(control.controls.modifiers.controls);
    const neighbours = control.parent as FormArray<ModifierFormGroup> | null;
    this.validateGroups(neighbours?.controls ?? [control]);
  }

  /** Checks one group alone, and closes its other options once it is full. */
  isValid(group: ModifierFormGroup): boolean {
    const { options } = group.controls;
    const choices = options.controls.map(({ value }) => value);
    group.customErrors = errorsOf(group.value, choices);
    const isClosed = isFull(group.value, choices);
    const outdated = options.controls.filter(({ value }) => !!value.disabled !== (isClosed && !value.selected));
    for (const option of outdated) {
      option.patchValue({ disabled: option.value.disabled ? null : true }, { emitEvent: false, onlySelf: true });
    }
    if (outdated.length) options.updateValueAndValidity({ emitEvent: false });
    return !group.customErrors;
  }

  /** Whether something at or below the control keeps the product from being ordered. */
  hasNestedCustomErrors(control: ProductFormNode): boolean {
    if (!(control instanceof ModifierFormGroup)) {
      return control.controls.modifiers.controls.some((group) => this.hasNestedCustomErrors(group));
    }
    return (
      !!control.customErrors || control.controls.options.controls.some((option) => this.hasNestedCustomErrors(option))
    );
  }

  isAddable(): boolean {
    this.validate(this.productFormGroup);
    return !this.hasNestedCustomErrors(this.productFormGroup);
  }

  isRequired(control: ModifierFormGroup | OptionFormGroup): boolean {
    return isRequired(control.value);
  }

  isHidden(group: ModifierFormGroup): boolean {
    return group.value.hidden;
  }

  /** Whether an option has groups that are shown behind its own card. */
  hasNestedModifiers(option: OptionFormGroup): boolean {
    return option.value.modifiers.some(
      (group) => !group.hidden && !hasMetadata(group, 'layout', 'render-nested-options-as-sibling'),
    );
  }

  howManySelected(group: ModifierFormGroup): number {
    return totalOf(group.value.options);
  }

  /** The restaurant's own words, else "Choose 1" or "Choose Up to 3". */
  howManyCanBeSelectedLabel({ value }: ModifierFormGroup, ignoreExplanation = false): string {
    if (value.explanationtext && !ignoreExplanation) return value.explanationtext;
    if (hasMetadata(value, 'sides', 'half-whole')) return this.services.text('select_side_or_half_and_half');
    const most = mostOf(value, value.options.length);
    const isExact = isRequired(value) && (most < 2 || most === value.minselects);
    return `${this.services.text(isExact ? 'Choose' : 'choose_up_to')} ${most}`;
  }

  /** The address of a picture, or the text that stands for it. */
  getModifierImage(control: ModifierFormGroup | OptionFormGroup, altText = false): string | null {
    const found = metadataValue(control.value, altText ? 'modifier-alt-text' : 'modifier-image');
    const { s3Bucket, s3CDNUrl } = CoreEnvironment;
    return (s3Bucket && s3CDNUrl ? found?.replace(s3Bucket, s3CDNUrl) : found) ?? null;
  }

  /**
   * A copy that is held to the same rules and touches nothing of the form. It needs no release: its subscriptions hang on
   * itself alone.
   */
  copyFormControl<T extends ModifierFormGroup | OptionFormGroup>(control: T): T {
    const copy = control.copy() as T;
    for (const option of optionsAt(copy)) this.watch(option);
    return copy;
  }

  /**
   * Gives one control all choices of another, as they are: a copy's to its source on Save, the source's to its copy on Cancel.
   * Set one by one, they would run into the rules on the way: two halves can't follow a whole.
   */
  applyChoices(from: ModifierFormGroup | OptionFormGroup, to: ModifierFormGroup | OptionFormGroup): void {
    to.patchValue(from.value as object, { emitEvent: false, onlySelf: true });
    for (const option of optionsAt(to)) if (option !== to) option.accept(option.value);
    to.markAsDirty();
    to.updateValueAndValidity();
    if (to instanceof ModifierFormGroup) this.changed();
  }

  /** Releases the form: later changes run no rules. */
  killSubs(): void {
    this.subs.unsubscribe();
    this.subs = new Subscription();
  }

  /** What one item costs with its choices, whatever its quantity. */
  async calculateCostAndCalories(): Promise<CostAndCalories> {
    return costOfItem(this.categoryProduct, this.productFormGroup.value.modifiers);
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

  /** For the brand: something was chosen, taken off or counted. */
  protected changed(): void {}

  /** What no one sees, below options that aren't chosen, is not at fault. */
  private validateGroups(groups: ModifierFormGroup[], isShown = true): void {
    for (const group of groups) {
      if (isShown) this.isValid(group);
      else group.customErrors = null;
      for (const { value, controls } of group.controls.options.controls) {
        this.validateGroups(controls.modifiers.controls, isShown && value.selected);
      }
    }
  }

  /** Settles the option's whole group. A copy that stands alone has only itself. */
  private optionChange(option: OptionFormGroup): void {
    const options = option.group?.controls.options.controls ?? [option];
    const limits = option.group?.value ?? { ...option.value, metadata: [] };
    const choices = options.map(({ value: { selected, quantity } }) => ({ selected, quantity }));
    const settled = settle(limits, choices, options.indexOf(option), option.accepted);
    options.forEach((other, place) => other.accept(settled[place]));
    option.markAsDirty();
    this.changed();
  }

  /** `events` come before `valueChanges`: whoever listens there hears of the settled group. */
  private watch(option: OptionFormGroup): Subscription {
    return option.events.subscribe((event) => {
      if (event instanceof ValueChangeEvent) this.optionChange(option);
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

  // For other brands.

  async validateProduct(control: ProductFormNode): Promise<void> {
    this.validate(control);
  }

  hasSelectedOption(group: ModifierFormGroup, excluded: number[] = []): boolean {
    return group.value.options.some((option) => isChosen(option) && !excluded.includes(option.id));
  }

  modifierHasOptions(group: ModifierFormGroup): boolean {
    return group.value.options.some(({ modifiers }) => modifiers.length > 0);
  }

  /** The product's own group with the id of this control. */
  isTopTier(control: ModifierFormGroup | OptionFormGroup, product = this.productFormGroup): ModifierFormValue | null {
    return product.value.modifiers.find(({ id }) => id === control.value.id) ?? null;
  }

  /** "1 of 2 Selected". */
  howManyAreSelectedLabel(group: ModifierFormGroup): string {
    return `${this.howManySelected(group)} of ${mostOf(group.value, group.value.options.length)} Selected`;
  }
}
