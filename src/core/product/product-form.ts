import { FormArray, ValueChangeEvent } from '@angular/forms';
import { Subscription } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import type { Texts } from '../i18n/texts';
import { BasketProduct, guestFieldsOf } from '../models/basket-product.model';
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
import { applyRules } from './option-change';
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
  /** Whether to apply the rules of the option groups to later changes. */
  register?: boolean;
  /** The edited line of the basket. */
  basketProduct?: BasketProduct | null;
  menu?: Menu | null;
}

/** The services that each form gets. */
export interface ProductFormServices {
  actions: AppStateActions;
  events: EventStateActions;
  products: ProductService;
  text: Texts;
}

interface AddOptions {
  /** Whether to validate the basket afterwards. */
  validate?: boolean;
  /** Where the guest added the product, for analytics. */
  addMethod?: AddMethod;
}

const logger = new Logger('ProductForm');

/**
 * All choices for one product. Screens show and change its controls. The form applies the rules, calculates the price
 * and adds the product to the basket.
 */
export class ProductForm {
  categoryProduct!: Product;
  /** The edited line of the basket; `null` for a new item. */
  basketProduct: BasketProduct | null = null;
  menu: Menu | null = null;
  productFormGroup!: ProductFormGroup;
  /** Why the first of two attempts to add the product failed. */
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

  /** Checks the groups of a product or option with their nested groups. For a group, also checks its siblings. */
  validate(control: ProductFormNode): void {
    if (!(control instanceof ModifierFormGroup)) return this.validateGroups(control.controls.modifiers.controls);
    const neighbours = control.parent as FormArray<ModifierFormGroup> | null;
    this.validateGroups(neighbours?.controls ?? [control]);
  }

  /** Checks only this group, and disables its other options while it is full. */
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

  /** Whether the control or anything below it has errors. */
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

  /** Whether the option has visible nested groups. Ignores those with the layout "render-nested-options-as-sibling". */
  hasNestedModifiers(option: OptionFormGroup): boolean {
    return option.value.modifiers.some(
      (group) => !group.hidden && !hasMetadata(group, 'layout', 'render-nested-options-as-sibling'),
    );
  }

  howManySelected(group: ModifierFormGroup): number {
    return totalOf(group.value.options);
  }

  /** Returns the restaurant's text, or else one such as "Choose 1" or "Choose Up to 3". */
  howManyCanBeSelectedLabel({ value }: ModifierFormGroup, ignoreExplanation = false): string {
    if (value.explanationtext && !ignoreExplanation) return value.explanationtext;
    if (hasMetadata(value, 'sides', 'half-whole')) return this.services.text('select_side_or_half_and_half');
    const most = mostOf(value, value.options.length);
    const isExact = isRequired(value) && (most < 2 || most === value.minselects);
    return `${this.services.text(isExact ? 'Choose' : 'choose_up_to')} ${most}`;
  }

  /** Returns the URL of an image, or with `altText` its alternative text. */
  getModifierImage(control: ModifierFormGroup | OptionFormGroup, altText = false): string | null {
    const found = metadataValue(control.value, altText ? 'modifier-alt-text' : 'modifier-image');
    const { s3Bucket, s3CDNUrl } = CoreEnvironment;
    return (s3Bucket && s3CDNUrl ? found?.replace(s3Bucket, s3CDNUrl) : found) ?? null;
  }

  /**
   * Returns a copy that follows the same rules, but doesn't change the form. Callers needn't unsubscribe, because the
   * subscriptions belong to the copy.
   */
  copyFormControl<T extends ModifierFormGroup | OptionFormGroup>(control: T): T {
    const copy = control.copy() as T;
    for (const option of optionsAt(copy)) this.watch(option);
    return copy;
  }

  /**
   * Copies all choices from one control to another, for example from a copy to its original. Copies them at once,
   * because the rules could refuse a single one: two halves can't follow a whole.
   */
  applyChoices(from: ModifierFormGroup | OptionFormGroup, to: ModifierFormGroup | OptionFormGroup): void {
    to.patchValue(from.value as object, { emitEvent: false, onlySelf: true });
    for (const option of optionsAt(to)) if (option !== to) option.accept(option.value);
    to.markAsDirty();
    to.updateValueAndValidity();
    if (to instanceof ModifierFormGroup) this.changed();
  }

  /** Stops applying the rules to changes. */
  killSubs(): void {
    this.subs.unsubscribe();
    this.subs = new Subscription();
  }

  /** Returns the price and calories of one item with its options. */
  async calculateCostAndCalories(): Promise<CostAndCalories> {
    return costOfItem(this.categoryProduct, this.productFormGroup.value.modifiers);
  }

  /** Adds the product, or updates the edited line. Rejects only if this fails. Later failures are logged. */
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

  /** Adds the choices in these groups to the line. */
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

  /** For the brand: called after each change of the choices. */
  protected changed(): void {}

  /** Ignores errors below options that aren't selected, because the guest can't see them. */
  private validateGroups(groups: ModifierFormGroup[], isShown = true): void {
    for (const group of groups) {
      if (isShown) this.isValid(group);
      else group.customErrors = null;
      for (const { value, controls } of group.controls.options.controls) {
        this.validateGroups(controls.modifiers.controls, isShown && value.selected);
      }
    }
  }

  /** Applies the group's rules to a changed option. Without its group, a copied option keeps the group's limits. */
  private optionChange(option: OptionFormGroup): void {
    const options = option.group?.controls.options.controls ?? [option];
    const limits = option.group?.value ?? { ...option.value, metadata: [] };
    const choices = options.map(({ value: { selected, quantity } }) => ({ selected, quantity }));
    const settled = applyRules(limits, choices, options.indexOf(option), option.accepted);
    options.forEach((other, place) => other.accept(settled[place]));
    option.markAsDirty();
    this.changed();
  }

  /** Uses `events`, because they come before `valueChanges`, whose subscribers need the result of the rules. */
  private watch(option: OptionFormGroup): Subscription {
    return option.events.subscribe((event) => {
      if (event instanceof ValueChangeEvent) this.optionChange(option);
    });
  }

  private buildLine(): BasketProduct {
    const { value } = this.productFormGroup;
    const { id } = this.basketProduct ?? this.categoryProduct;
    const productid = this.basketProduct?.productId ?? this.categoryProduct.id;
    const line = new BasketProduct({ id, productid, quantity: value.quantity, ...guestFieldsOf(value) });
    return this.buildBasketOptions(value.modifiers, line);
  }

  /** If the options were never loaded and the product needs no choice, loads the options and tries again. */
  private async addWithDefaults(failure: unknown): Promise<Dispatched<Basket> | undefined> {
    const { categoryProduct, productFormGroup, autoAddFail } = this;
    const { value } = productFormGroup;
    const isWithoutOptions = !value.modifiers.length && !autoAddFail && categoryProduct.canAutoApply();
    const groups = isWithoutOptions ? await this.optionsOf(categoryProduct).catch(() => []) : [];
    if (!groups.length) throw failure;
    this.autoAddFail = failure;
    this.productForm(categoryProduct, groups);
    this.productFormGroup.patchValue({ quantity: value.quantity, ...guestFieldsOf(value) });
    return this.addToBag();
  }

  /** Never rejects, because the item is already in the basket and the guest must not add it again. */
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

  /** Adds the product's companions, unless they are already in the basket. */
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

  /** Doesn't store the options, because the state has those of the opened product. */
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

  /** Returns the product's own group with the id of this control. */
  isTopTier(control: ModifierFormGroup | OptionFormGroup, product = this.productFormGroup): ModifierFormValue | null {
    return product.value.modifiers.find(({ id }) => id === control.value.id) ?? null;
  }

  /** Returns "1 of 2 Selected". */
  howManyAreSelectedLabel(group: ModifierFormGroup): string {
    return `${this.howManySelected(group)} of ${mostOf(group.value, group.value.options.length)} Selected`;
  }
}
