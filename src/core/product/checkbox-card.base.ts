import { Directive, inject, input, model, output } from '@angular/core';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { metadataValue } from '../models/menu-metadata';
import { MetadataEntry } from '../models/metadata.model';
import { Logger } from '../util/logger.service';
import { metadataJson } from './metadata-json';
import { isRequired, takesOne } from './option-rules';
import type { ProductForm } from './product-form';
import type { ModifierFormGroup, OptionFormGroup } from './product-form-groups';

/** The value of a tapped card, and whether it is selected now. */
export interface CardChoice {
  value: string;
  checked: boolean;
}

const PIZZA_MARKS = 'pizza-option|pizza-display|pizza-topping|pizza-side-option';
const logger = new Logger('CheckboxCardBase');

/**
 * A selectable card. With an option as `control`, it changes the option form, which applies the rules. Without
 * `control`, the parent owns the choice and binds `checked`.
 */
@Directive()
export abstract class CheckboxCardBase {
  private readonly actions = inject(AppStateActions);

  readonly label = input<string | null>();
  readonly sublabel = input<string | null>();
  readonly description = input<string | null>();
  readonly disabled = input(false);
  readonly checked = model<boolean | null>(false);
  readonly value = input('checkbox');
  readonly type = input('checkbox');
  readonly name = input('checkbox');
  readonly productForm = input<ProductForm | null>();
  /** An option, or a whole group. */
  readonly control = input<OptionFormGroup | ModifierFormGroup | null>();
  /** Whether a tap emits `openModal` instead of selecting the card. */
  readonly enableModalClick = input(false);
  readonly hideQuantitySelector = input(false);

  readonly selected = output<CardChoice>();
  readonly openModal = output();
  readonly emitRemove = output();
  readonly openInfoForControl = output();

  protected get option(): OptionFormGroup | null {
    const control = this.control();
    return control && !('options' in control.value) ? (control as OptionFormGroup) : null;
  }

  protected get isChecked(): boolean {
    return this.option?.value.selected ?? !!this.checked();
  }

  /** Also `true` for an option that isn't selected in a full group. */
  protected get isDisabled(): boolean {
    return this.disabled() || !!this.option?.value.disabled;
  }

  /** Whether the group requires exactly one option. */
  displayAsRadio(option = this.option): boolean {
    return !!option && takesOne(option.value) && isRequired(option.value);
  }

  /** Handles a tap. Resets the input if the form refuses the choice. */
  toggle(event: Event): void {
    const input = event.target as HTMLInputElement;
    if (this.option) {
      this.option.patchValue({ selected: input.checked });
      input.checked = this.option.value.selected;
    } else {
      this.checked.set(!this.checked());
    }
    this.toggleChecked();
  }

  toggleChecked(): void {
    this.selected.emit({ value: this.value(), checked: this.isChecked });
  }

  modalClick(event: Event): void {
    if (!this.enableModalClick()) return;
    event.preventDefault();
    this.openModal.emit();
  }

  hasNestedModifiers(): boolean {
    return !!this.option && !!this.productForm()?.hasNestedModifiers(this.option);
  }

  /** Whether this is half a side dish, not a whole one. */
  showHalf(): boolean {
    const option = this.option?.value;
    return this.hideQuantitySelector() && !!option?.selected && option.quantity < option.maxchoicequantity;
  }

  /** Whether the option has this flavour. */
  showIcon(flavour: string): boolean {
    const flavours = metadataJson(metadataValue(this.option?.value, 'flavor-preference-data'), logger);
    return Array.isArray(flavours) && flavours.some(({ key }: { key?: string }) => key === flavour);
  }

  /** Returns the first metadata entry with nutrition or a description, if it is readable. */
  canShowInfoIcon(): MetadataEntry | null {
    const entry = this.entries.find(({ key }) => key?.includes('nutritional-data') || key?.includes('-description'));
    const isReadable =
      entry?.key === 'nutritional-data'
        ? Array.isArray(metadataJson(entry.value, logger))
        : entry?.key?.includes('-description');
    return isReadable ? entry! : null;
  }

  /** Shows the option's details in an alert, or lets the parent do so. */
  openInfoModal(event: Event, isLeftToScreen = false): void {
    if (isLeftToScreen) {
      event.preventDefault();
      return this.openInfoForControl.emit();
    }
    const entry = this.canShowInfoIcon();
    if (!entry) return;
    const { name } = this.option!.value;
    void tellGuest(this.actions, { title: name, text: entry.value, button: 'Thanks', name: 'flava-data' });
  }

  private get entries(): MetadataEntry[] {
    return this.option?.value.metadata ?? [];
  }

  // For other brands.

  /** Returns a metadata entry by its key, by default the one with the option's role on a pizza. */
  pizzaRadio(pattern?: string, value?: string): MetadataEntry | null {
    if (value && !pattern) return null;
    const key = new RegExp(pattern ?? PIZZA_MARKS);
    const found = this.entries.find((entry) => key.test(entry.key ?? '') && (!value || entry.value === value));
    return found ?? null;
  }

  showPremium(): boolean {
    return this.entries.some(({ key }) => key === 'premium');
  }
}
