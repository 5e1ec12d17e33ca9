import { FormArray } from '@angular/forms';
import { AppStateActions } from '../facade/app-state-actions.service';
import type { Texts } from '../i18n/texts';
import { BasketProduct } from '../models/basket-product.model';
import { hasMetadata, metadataValue } from '../models/menu-metadata';
import { Menu } from '../models/menu.model';
import { OptionGroup } from '../models/option-group.model';
import { Product } from '../models/product.model';
import { CoreEnvironment } from '../settings/core-environment';
import { ProductService } from '../shell/product.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { errorsOf, isChosen, isFull, isRequired, mostOf, totalOf } from './option-rules';
import {
  ModifierFormGroup,
  ModifierFormValue,
  OptionFormGroup,
  ProductFormGroup,
  ProductFormNode,
} from './product-form-groups';
import { formGroupsOf } from './product-form-tree';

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

/** First layer of `ProductForm`: the tree of groups and options, whether it can be ordered, and what labels say of it. */
export abstract class ProductFormStructure {
  categoryProduct!: Product;
  /** The line of the bag that is edited; null for a new item. */
  basketProduct: BasketProduct | null = null;
  menu: Menu | null = null;
  productFormGroup!: ProductFormGroup;

  constructor(protected readonly services: ProductFormServices) {}

  /** Has the option rules run from now on whenever something in these groups changes. */
  protected abstract applyRules(groups: ModifierFormGroup[]): void;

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
    if (register) this.applyRules(groups);
  }

  /** Checks the groups of a product or option, or a group with its neighbours, and all that is chosen below them. */
  async validateProduct(control: ProductFormNode): Promise<void> {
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
    void this.validateProduct(this.productFormGroup);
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

  // For the templates of brands.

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
