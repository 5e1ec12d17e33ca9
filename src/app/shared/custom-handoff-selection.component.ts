import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { HandoffSelectionBase } from '../../core/handoff/handoff-selection.base';
import { HANDOFF_NAMES } from '../../core/i18n/handoff-names';
import { CustomCheckboxCardBoxComponent } from './checkbox-cards/custom-checkbox-card-box.component';

/** Cards to select the hand-off. */
@Component({
  selector: 'app-custom-handoff-selection',
  templateUrl: './custom-handoff-selection.component.html',
  imports: [CustomCheckboxCardBoxComponent, TranslatePipe],
})
export class CustomHandoffSelectionComponent extends HandoffSelectionBase {
  protected readonly labels = HANDOFF_NAMES.question;
}
