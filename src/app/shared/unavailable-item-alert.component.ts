import { Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { CmsDataDirective } from '../../core/shell/cms-data.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { CloseButtonComponent } from './close-button.component';
import { CustomAlertComponent } from './custom-alert.component';
import { FieldComponent } from './field.component';

const CONTENT = new AlertModalConfig({
  title: 'Oops!',
  description: [
    "We're sorry, this item isn't currently available at this location. Please select another item, or choose another location.",
  ],
  button: 'Okay',
  hasCloseButton: true,
});

/** Tells that a saved item can't be had here. */
@Component({
  selector: 'app-unavailable-item-alert',
  templateUrl: './custom-alert.component.html',
  styleUrl: './custom-alert.component.css',
  imports: [
    CloseButtonComponent,
    CmsDataDirective,
    FieldComponent,
    ReactiveFormsModule,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class UnavailableItemAlertComponent extends CustomAlertComponent {
  override readonly content = input(CONTENT);
}
