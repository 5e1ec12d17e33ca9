import { Component, input } from '@angular/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { isSharedOut } from '../../../core/product/limit-note';
import { isCounted } from '../../../core/product/option-rules';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CustomQuantitySelectorComponent } from '../custom-quantity-selector.component';
import { CustomCheckboxCardBoxComponent } from './custom-checkbox-card-box.component';
import { OptionPictureComponent } from './option-picture.component';
import { OptionTextComponent } from './option-text.component';

/** A card for an option that can be selected once or several times. */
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
  /** An empty text shows the leaf icon, `null` no picture. */
  readonly image = input<string | null>(null);

  protected get hasQuantity(): boolean {
    return !!this.option && isCounted(this.option.value) && !this.hideQuantitySelector();
  }

  /** In a group whose quantity is split between the options, a quantity can be changed only after the first tap. */
  protected get hasStepper(): boolean {
    const { group, value } = this.option!;
    return value.quantity > 0 || !group || !isSharedOut(group.value);
  }

  /** Adds one more after a tap on the card. */
  activate(): void {
    const { quantity } = this.option!.value;
    this.option!.patchValue({ selected: true, quantity: quantity + 1 });
  }
}
