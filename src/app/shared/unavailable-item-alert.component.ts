import { Component, input } from '@angular/core';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { ALERT_PARTS, CustomAlertComponent } from './custom-alert.component';

const CONTENT = new AlertModalConfig({
  title: 'Oops!',
  description: [
    "We're sorry, this item isn't currently available at this location. Please select another item, or choose another location.",
  ],
  button: 'Okay',
  hasCloseButton: true,
});

/** Says that a saved item isn't available here. */
@Component({
  selector: 'app-unavailable-item-alert',
  templateUrl: './custom-alert.component.html',
  styleUrl: './custom-alert.component.css',
  imports: ALERT_PARTS,
})
export class UnavailableItemAlertComponent extends CustomAlertComponent {
  override readonly content = input(CONTENT);
}
