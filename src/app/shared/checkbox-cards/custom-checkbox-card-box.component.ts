import { Component, input } from '@angular/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { OptionPictureComponent } from './option-picture.component';
import { OptionTextComponent } from './option-text.component';

/** A card that a tap chooses and another tap gives up. */
@Component({
  selector: 'app-custom-checkbox-card-box',
  templateUrl: './custom-checkbox-card-box.component.html',
  styleUrl: './checkbox-card.css',
  imports: [OptionPictureComponent, OptionTextComponent],
})
export class CustomCheckboxCardBoxComponent extends CheckboxCardBase {
  /** The empty text stands for the leaf, null for no picture at all. */
  readonly image = input<string | null>(null);
}
