import { Component } from '@angular/core';
import { SvgIconComponent } from '../shell/svg-icon.component';
import { ItemAvailabilityConfirmationBase } from './item-availability-confirmation.base';

/** The question as it looks for a brand that has no screen of its own for it. */
@Component({
  selector: 'app-item-availability-confirmation',
  templateUrl: './item-availability-confirmation.component.html',
  imports: [SvgIconComponent],
})
export class ItemAvailabilityConfirmationComponent extends ItemAvailabilityConfirmationBase {}
