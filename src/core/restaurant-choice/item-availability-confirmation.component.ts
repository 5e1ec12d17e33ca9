import { Component } from '@angular/core';
import { SvgIconComponent } from '../shell/svg-icon.component';
import { ItemAvailabilityConfirmationBase } from './item-availability-confirmation.base';

/** The default dialog, for brands without their own. */
@Component({
  selector: 'app-item-availability-confirmation',
  templateUrl: './item-availability-confirmation.component.html',
  imports: [SvgIconComponent],
})
export class ItemAvailabilityConfirmationComponent extends ItemAvailabilityConfirmationBase {}
