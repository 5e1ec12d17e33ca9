import { Component, input } from '@angular/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { OptionPictureComponent } from './option-picture.component';
import { OptionTextComponent } from './option-text.component';

/** A card with a checkbox, or with a radio button for an option whose group requires exactly one. */
@Component({
  selector: 'app-custom-checkbox-card-box',
  templateUrl: './custom-checkbox-card-box.component.html',
  styleUrl: './checkbox-card.css',
  imports: [OptionPictureComponent, OptionTextComponent],
})
export class CustomCheckboxCardBoxComponent extends CheckboxCardBase {
  /** An empty text shows the leaf icon, `null` no picture. */
  readonly image = input<string | null>(null);
}
