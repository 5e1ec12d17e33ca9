import { inject, Injectable } from '@angular/core';
import { texts } from '../../../core/i18n/texts';
import { hasMetadata, metadataValue } from '../../../core/models/menu-metadata';
import { ProductForm } from '../../../core/product/product-form';
import { ModifierFormGroup, OptionFormGroup } from '../../../core/product/product-form-groups';
import { ProductService } from '../../../core/shell/product.service';

/** Metadata keys of the labels on a group's own card, and on the cards of its nested groups. */
export type LabelOverride = 'label-override-1' | 'label-override-2';

/** Texts about price and calories on option cards, and functions for nested groups with their own cards. */
@Injectable({ providedIn: 'root' })
export class CustomPdpService {
  private readonly text = texts('Common.Labels');
  private readonly products = inject(ProductService);

  /** Returns an option's price and calories, as far as it has them: "+$1.50, adds 250 Cal." */
  customGetSubLabel({ value }: OptionFormGroup): string {
    const symbol = this.text('currencySymbol');
    const cost = value.cost ? `${value.cost > 0 ? '+' : '-'}${symbol}${Math.abs(value.cost).toFixed(2)}` : '';
    const hasCalories = !!value.basecalories || !!value.maxcalories;
    return [cost, hasCalories && this.products.getSubLabel({ value })].filter(Boolean).join(', ');
  }

  /** Returns an option's image; "" (a leaf icon) if only other options of the group have one, `null` if none has. */
  pictureOf(option: OptionFormGroup, form: ProductForm): string | null {
    const isPictured = !!option.group?.value.options.some((other) => metadataValue(other, 'modifier-image'));
    return form.getModifierImage(option) ?? (isPictured ? '' : null);
  }

  /** Returns price and calories if exactly one option is selected on the card. */
  getCalorieAndPriceInfo(group: ModifierFormGroup, key: LabelOverride): string | undefined {
    const source = key === 'label-override-1' ? group : this.findChildGroupings(group)[0];
    const chosen = source?.controls.options.controls.filter(({ value }) => value.selected) ?? [];
    return chosen.length === 1 ? this.customGetSubLabel(chosen[0]) : undefined;
  }

  /**
   * Returns the groups that need their own card: those below the selected options, or below all if none is selected. Of
   * groups with the same name, only the first.
   */
  findChildGroupings(group: ModifierFormGroup): ModifierFormGroup[] {
    const options = group.controls.options.controls;
    const chosen = options.filter(({ value }) => value.selected);
    const found = new Map<string, ModifierFormGroup>();
    for (const child of (chosen.length ? chosen : options).flatMap(({ controls }) => controls.modifiers.controls)) {
      const { description } = child.value;
      if (!found.has(description) && !hasMetadata(child.value, 'layout', 'render-option-as-child')) {
        found.set(description, child);
      }
    }
    return [...found.values()];
  }

  modifierSelectedOptionIndex(group: ModifierFormGroup): number {
    return group.value.options.findIndex(({ selected, modifiers }) => selected && modifiers.length > 0);
  }

  /** Whether no side with nested options is selected. The group's first option means "none". */
  firstSideNotSelected(group: ModifierFormGroup): boolean {
    return this.modifierSelectedOptionIndex(group) < 1;
  }
}
