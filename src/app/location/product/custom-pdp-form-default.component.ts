import { Component, inject } from '@angular/core';
import { hasMetadata, metadataValue } from '../../../core/models/menu-metadata';
import { ProductDetailOptionsBase } from '../../../core/product/product-detail-options.base';
import { ModifierFormGroup, OptionFormGroup, OptionFormValue } from '../../../core/product/product-form-groups';
import { CustomCheckboxCardBoxComponent } from '../../shared/checkbox-cards/custom-checkbox-card-box.component';
import { CustomCheckboxCardPdpComponent } from '../../shared/checkbox-cards/custom-checkbox-card-pdp.component';
import { CustomPdpService, LabelOverride } from './custom-pdp.service';
import { groupView } from './group-view';
import { NestedSubLabelPipe, describeChoices } from './nested-sub-label.pipe';
import { OptionGroupHeaderComponent } from './option-group-header.component';
import { carryChoices } from './size-change';

const MOST_IMAGES = 3;

/** The options of a product, each group in the layout that its metadata names. */
@Component({
  selector: 'app-custom-pdp-form-default',
  templateUrl: './custom-pdp-form-default.component.html',
  styles: `
    .stack > .stack {
      margin-top: var(--space-3);
    }
  `,
  imports: [
    CustomCheckboxCardBoxComponent,
    CustomCheckboxCardPdpComponent,
    NestedSubLabelPipe,
    OptionGroupHeaderComponent,
  ],
})
export class CustomPdpFormDefaultComponent extends ProductDetailOptionsBase {
  protected readonly texts = inject(CustomPdpService);
  protected readonly viewOf = groupView;

  /** Adds the groups of the selected size after the sizes. */
  protected get shownGroups(): ModifierFormGroup[] {
    return withSizes(this.productForm().productFormGroup.controls.modifiers.controls);
  }

  /** Changes the size, and keeps the guest's other choices if possible. */
  selectGroupedOption(option: OptionFormGroup): void {
    const previous = option.group!.value.options.find(({ selected }) => selected);
    const wanted = option.copy();
    const modifiers = carryChoices(previous?.modifiers ?? [], option.value.modifiers);
    wanted.patchValue({ selected: true, quantity: 1, modifiers } as object);
    this.productForm().applyChoices(wanted, option);
  }

  /** Returns images of some selected options, in a group or below an option. */
  selectedOptionImages({ value }: ModifierFormGroup | OptionFormGroup): string[] {
    const isGroup = 'options' in value;
    if ((isGroup ? value.description : value.name).toLowerCase() === 'customize') return [];
    const options = isGroup ? value.options : value.modifiers.flatMap((group) => group.options);
    const images = options.filter(({ selected }) => selected).map((option) => metadataValue(option, 'modifier-image'));
    return images.filter((image) => image !== undefined).slice(0, MOST_IMAGES);
  }

  /** Returns the selected option for the card's label, or else the text that asks for a choice. */
  checkboxCardLabelValue(group: ModifierFormGroup, key: LabelOverride): string | undefined {
    const chosen =
      key === 'label-override-1'
        ? group.value.subText
        : this.texts.findChildGroupings(group).flatMap(({ value }) => chosenNames(value.options));
    const name = key === 'label-override-1' && chosen.length > 1 ? undefined : chosen.at(-1);
    return name ?? metadataValue(group.value, key);
  }

  /**
   * The card's second line: the selected options. If the label already shows the option, the choices that belong to it,
   * or else the text for `key`.
   */
  protected siblingText(shown: ModifierFormGroup, group: ModifierFormGroup, key: LabelOverride): string {
    const word = metadataValue(group.value, key) ?? '';
    const [chosen] = shown.value.options.filter(({ selected }) => selected);
    if (!chosen || this.checkboxCardLabelValue(group, key) !== chosen.name) return describeChoices(shown.value);
    const inside = chosen.modifiers.filter((child) => hasMetadata(child, 'layout', 'render-option-as-child'));
    return inside.map((child) => describeChoices(child)).join(' ') || word;
  }

  /** The nested option that a card represents. */
  protected innerOption({ controls }: OptionFormGroup): OptionFormGroup | undefined {
    return controls.modifiers.controls[0]?.controls.options.controls[0];
  }
}

const chosenNames = (options: OptionFormValue[]) => options.filter(({ selected }) => selected).map(({ name }) => name);

function withSizes(groups: ModifierFormGroup[]): ModifierFormGroup[] {
  return groups.flatMap((group) => {
    if (groupView(group.value) !== 'sizes') return [group];
    const chosen = group.controls.options.controls.find(({ value }) => value.selected);
    return [group, ...withSizes(chosen?.controls.modifiers.controls ?? [])];
  });
}
