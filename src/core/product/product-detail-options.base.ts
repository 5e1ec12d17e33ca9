import { DestroyRef, Directive, Type, inject, input, linkedSignal, output } from '@angular/core';
import { metadataValue } from '../models/menu-metadata';
import { BRAND_SCREENS } from '../shell/brand-screens';
import { Modals } from '../shell/modals';
import { ResponsiveModalOptions } from '../shell/responsive-modal-options.model';
import type { AdditionalSidesModalBase } from './additional-sides-modal.base';
import { ProductForm } from './product-form';
import { ModifierFormGroup, OptionFormGroup } from './product-form-groups';

type OptionControl = ModifierFormGroup | OptionFormGroup;

const plainScreen = () => import('./additional-sides.component').then((file) => file.AdditionalSidesComponent);

/** The first layer of `ProductDetailBase`, with everything that option forms need. */
@Directive()
export abstract class ProductDetailOptionsBase {
  readonly productForm = input.required<ProductForm>();
  /** Suffix of element ids, because the document may contain several product pages. */
  readonly stamp = input('');

  /** The id of an element to scroll to. */
  readonly scrollToPoint = output<string>();

  protected readonly destroyRef = inject(DestroyRef);

  /** For an edited line, groups with choices are open at first. */
  private readonly openAccordions = linkedSignal<ReadonlySet<number>>(() => {
    const { basketProduct, productFormGroup } = this.productForm();
    const chosen = productFormGroup.value.modifiers.filter(({ subText }) => basketProduct && subText.length);
    return new Set(chosen.map(({ id }) => id));
  });
  protected readonly modals = new Modals();
  private readonly brandScreen = inject(BRAND_SCREENS).sides;
  private isAdditionalSidesOpen = false;

  /**
   * Handles a tap on a card: selects or deselects an option, or opens a group or nested options in a modal. The modal
   * changes a copy, which Save writes back. `component` replaces the brand's own screen.
   */
  async openAdditionalSides(
    control: OptionControl,
    component?: Type<AdditionalSidesModalBase>,
    options?: ResponsiveModalOptions,
  ): Promise<void> {
    if (this.isAdditionalSidesOpen) return;
    if (control instanceof OptionFormGroup && !this.opensModal(control)) {
      const { selected, disabled } = control.value;
      return control.patchValue({ selected: !selected && !disabled });
    }
    const productForm = this.productForm();
    const data = productForm.copyFormControl(control);
    if (data instanceof OptionFormGroup && !data.value.selected) data.patchValue({ selected: true });
    const modifierMode = control instanceof ModifierFormGroup ? metadataValue(control.value, 'layout') : null;
    this.isAdditionalSidesOpen = true;
    try {
      await this.modals.ask(component ? async () => component : (this.brandScreen ?? plainScreen), {
        label: control.title,
        props: { data, productForm, baseData: control, modifierMode },
        cssClass: 'additional-sides-modal sheet',
        overrides: options,
      });
    } finally {
      this.isAdditionalSidesOpen = false;
    }
  }

  /** Shows description, nutrition and allergens of an option or a group. */
  async openInfoModal(control: OptionControl, options?: ResponsiveModalOptions): Promise<void> {
    const screen = () => import('./product-details.component').then((file) => file.ProductDetailsComponent);
    await this.modals.ask(screen, {
      label: control.title,
      props: { control, productForm: this.productForm() },
      cssClass: 'sheet time-modal',
      overrides: options,
    });
  }

  /** The first selected option, if the product has only one group. */
  topTierSelected(): OptionFormGroup | null {
    const { controls } = this.productForm().productFormGroup.controls.modifiers;
    if (controls.length !== 1) return null;
    return controls[0].controls.options.controls.find(({ value }) => value.selected) ?? null;
  }

  removeThis(option: OptionFormGroup): void {
    option.patchValue({ selected: false });
  }

  /** Returns the groups with errors, each before those inside its options. */
  findAllInvalidModifierGroups(
    groups = this.productForm().productFormGroup.controls.modifiers.controls,
  ): ModifierFormGroup[] {
    return groups.flatMap((group) => {
      const nested = group.controls.options.controls.flatMap(({ controls }) => controls.modifiers.controls);
      return [...(group.customErrors ? [group] : []), ...this.findAllInvalidModifierGroups(nested)];
    });
  }

  isOpen({ value }: ModifierFormGroup): boolean {
    return this.openAccordions().has(value.id);
  }

  /** Opens or closes a group, and scrolls to an opened one. */
  patchIt(group: ModifierFormGroup): void {
    const { id } = group.value;
    const open = new Set(this.openAccordions());
    const isOpened = !open.delete(id);
    if (isOpened) open.add(id);
    this.openAccordions.set(open);
    if (isOpened) this.scrollToPoint.emit(`modifierSVG${id}${this.stamp()}`);
  }

  updateWhoIsItemFor(name: string): void {
    this.productForm().productFormGroup.patchValue({ recipient: name });
  }

  /** Whether a tap opens the modal. It deselects a selected option instead, unless the group is required. */
  private opensModal(option: OptionFormGroup): boolean {
    const form = this.productForm();
    const { disabled, selected } = option.value;
    return form.hasNestedModifiers(option) && !disabled && (!selected || form.isRequired(option));
  }
}
