import { Component } from '@angular/core';
import { ItemAvailabilityConfirmationBase } from '../../../core/restaurant-choice/item-availability-confirmation.base';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CloseButtonComponent } from '../../shared/close-button.component';

@Component({
  selector: 'app-custom-item-availability-confirmation',
  templateUrl: './custom-item-availability-confirmation.component.html',
  styles: `
    .where {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--space-2);
      font-weight: 600;
    }
    .lost {
      align-self: stretch;
      padding: var(--space-3) var(--space-4);
      border-radius: var(--radius-m);
      background: var(--color-field);
      font-weight: 600;
      line-height: 1.9;
      list-style: inside;
      text-align: start;
    }
  `,
  imports: [CloseButtonComponent, SvgIconComponent],
})
export class CustomItemAvailabilityConfirmationComponent extends ItemAvailabilityConfirmationBase {}
