import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { HandoffSelectionBase } from '../../core/handoff/handoff-selection.base';
import { CustomCheckboxCardBoxComponent } from './checkbox-cards/custom-checkbox-card-box.component';

/** Eating in has no card of its own: such an order begins as one to pick up. */
const LABELS: Record<string, string> = {
  pickup: 'Order.handoff_options.pickup',
  curbside: 'Order.handoff_options.curbside',
  drivethru: 'Order.handoff_options.drive_thru',
};

/** The cards of the hand-off choice. */
@Component({
  selector: 'app-custom-handoff-selection',
  templateUrl: './custom-handoff-selection.component.html',
  imports: [CustomCheckboxCardBoxComponent, TranslatePipe],
})
export class CustomHandoffSelectionComponent extends HandoffSelectionBase {
  protected readonly labels = LABELS;
}
