import { Component } from '@angular/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { OptionTextComponent } from './option-text.component';

/** One of several cards, of which exactly one is selected. A second tap doesn't deselect the card. */
@Component({
  selector: 'app-custom-checkbox-card-radio',
  templateUrl: './custom-checkbox-card-radio.component.html',
  styleUrl: './checkbox-card.css',
  imports: [OptionTextComponent],
})
export class CustomCheckboxCardRadioComponent extends CheckboxCardBase {
  onClick(event: Event): void {
    if (!this.isChecked) this.toggle(event);
  }
}
