import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Restaurant } from '../../../core/models/restaurant.model';
import { limitNote } from '../../../core/product/limit-note';
import { ProductDetailOptionsBase } from '../../../core/product/product-detail-options.base';
import { ModifierFormGroup, OptionFormGroup } from '../../../core/product/product-form-groups';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { FieldComponent } from '../../shared/field.component';
import { CheckboxCardComponent } from './checkbox-card.component';
import { CustomPdpService } from './custom-pdp.service';
import { NestedSubLabelPipe } from './nested-sub-label.pipe';

/** The options of a product, each group with a header that opens it. */
@Component({
  selector: 'app-custom-pdp-form-accordion',
  templateUrl: './custom-pdp-form-accordion.component.html',
  styleUrl: './custom-pdp-form-accordion.component.css',
  imports: [CheckboxCardComponent, FieldComponent, NestedSubLabelPipe, SvgIconComponent, TranslatePipe],
})
export class CustomPdpFormAccordionComponent extends ProductDetailOptionsBase {
  readonly selectedLocation = input.required<Restaurant>();
  protected readonly texts = inject(CustomPdpService);
  protected readonly limitNote = limitNote;

  /** For a product with only one group, also shows the groups of its selected option. */
  protected get shownGroups(): ModifierFormGroup[] {
    const form = this.productForm();
    const nested = this.topTierSelected()?.controls.modifiers.controls ?? [];
    return [...form.productFormGroup.controls.modifiers.controls, ...nested].filter((group) => !form.isHidden(group));
  }

  /** Whether nested options open in the modal, because they aren't on the page. */
  protected hasInside(option: OptionFormGroup): boolean {
    const [first, ...others] = this.productForm().productFormGroup.controls.modifiers.controls;
    const isOnPage = !others.length && option.group === first;
    return !isOnPage && this.productForm().hasNestedModifiers(option);
  }

  /** Whether a choice is missing in the modal of one of the options. */
  protected lacksInside(group: ModifierFormGroup): boolean {
    const form = this.productForm();
    return group.controls.options.controls.some(
      (option) => this.hasInside(option) && form.hasNestedCustomErrors(option),
    );
  }
}
