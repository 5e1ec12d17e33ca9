import { Component } from '@angular/core';
import { ItemAvailabilityConfirmationBase } from '../../../core/locations/item-availability-confirmation.base';
import { CloseButtonComponent } from '../../shared/close-button.component';

/** Asks whether what a restaurant can't serve may leave the bag. */
@Component({
  selector: 'app-custom-item-availability-confirmation',
  templateUrl: './custom-item-availability-confirmation.component.html',
  styles: 'ul { align-self: center; padding-left: 1.25rem; font-weight: 600; text-align: left; }',
  imports: [CloseButtonComponent],
})
export class CustomItemAvailabilityConfirmationComponent extends ItemAvailabilityConfirmationBase {}
