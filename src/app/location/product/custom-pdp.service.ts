import { inject, Injectable } from '@angular/core';
import { texts } from '../../../core/i18n/texts';
import { hasMetadata, metadataValue } from '../../../core/models/menu-metadata';
import { ProductForm } from '../../../core/product/product-form';
import { ModifierFormGroup, OptionFormGroup } from '../../../core/product/product-form-groups';
import { ProductService } from '../../../core/shell/product.service';

/** The two cards of a group whose options lead to a second choice: its own, and the one for the groups below it. */
export type LabelOverride = 'label-override-1' | 'label-override-2';

/** What option cards say about prices and calories, and which groups stand beside their parent as cards of their own. */
@Injectable({ providedIn: 'root' })
export class CustomPdpService {
  private readonly text = texts('Common.Labels');
  private readonly products = inject(ProductService);

  /** "+$1.50, adds 250 Cal." */
  customGetSubLabel({ value }: OptionFormGroup): string {
    const symbol = this.text('currencySymbol');
    const cost = value.cost ? `${value.cost > 0 ? '+' : '-'}${symbol}${Math.abs(value.cost).toFixed(2)}` : '';
    const hasCalories = !!value.basecalories || !!value.maxcalories;
    return [cost, hasCalories && this.products.getSubLabel({ value })].filter(Boolean).join(', ');
  }

  /** The picture of an option; '' (the leaf) when only others of its group have one, null when none has. */
  pictureOf(option: OptionFormGroup, form: ProductForm): string | null {
    const isPictured = !!option.group?.value.options.some((other) => metadataValue(other, 'modifier-image'));
    return form.getModifierImage(option) ?? (isPictured ? '' : null);
  }

  /** Price and calories of the one option that is chosen on a card; with more of them, or none, there is nothing to say. */
  getCalorieAndPriceInfo(group: ModifierFormGroup, key: LabelOverride): string | undefined {
    const source = key === 'label-override-1' ? group : this.findChildGroupings(group)[0];
    const chosen = source?.controls.options.controls.filter(({ value }) => value.selected) ?? [];
    return chosen.length === 1 ? this.customGetSubLabel(chosen[0]) : undefined;
  }

  /** The groups below what is chosen, or below all options as long as nothing is. Of like-named groups the first counts. */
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

  /** The first option of such a group says that there is nothing to choose. */
  firstSideNotSelected(group: ModifierFormGroup): boolean {
    return this.modifierSelectedOptionIndex(group) < 1;
  }
}
