import { Component } from '@angular/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';

/** A card that a tap chooses and another tap gives up. */
@Component({
  selector: 'app-custom-checkbox-card-box',
  templateUrl: './custom-checkbox-card-box.component.html',
  styleUrl: './checkbox-card.css',
})
export class CustomCheckboxCardBoxComponent extends CheckboxCardBase {}
