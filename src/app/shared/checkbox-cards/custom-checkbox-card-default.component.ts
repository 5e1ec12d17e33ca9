import { Component, input } from '@angular/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { isSharedOut } from '../../../core/product/limit-note';
import { isCounted } from '../../../core/product/option-rules';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CustomQuantitySelectorComponent } from '../custom-quantity-selector.component';
import { CustomCheckboxCardBoxComponent } from './custom-checkbox-card-box.component';
import { OptionPictureComponent } from './option-picture.component';
import { OptionTextComponent } from './option-text.component';

/** An option to choose, or to choose several times. */
@Component({
  selector: 'app-custom-checkbox-card-default',
  templateUrl: './custom-checkbox-card-default.component.html',
  styleUrl: './checkbox-card.css',
  imports: [
    CustomCheckboxCardBoxComponent,
    CustomQuantitySelectorComponent,
    OptionPictureComponent,
    OptionTextComponent,
    SvgIconComponent,
  ],
})
export class CustomCheckboxCardDefaultComponent extends CheckboxCardBase {
  /** The empty text stands for the leaf, null for no picture at all. */
  readonly image = input<string | null>(null);

  protected get hasQuantity(): boolean {
    return !!this.option && isCounted(this.option.value) && !this.hideQuantitySelector();
  }

  /** In such a group the first tap gives an option its share; only then can it be changed. */
  protected get hasStepper(): boolean {
    const { group, value } = this.option!;
    return value.quantity > 0 || !group || !isSharedOut(group.value);
  }

  /** A tap on the card takes one more. */
  activate(): void {
    const { quantity } = this.option!.value;
    this.option!.patchValue({ selected: true, quantity: quantity + 1 });
  }
}
