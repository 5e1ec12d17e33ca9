import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ModeSelectionBase } from '../../core/handoff/mode-selection.base';
import { BusyDirective } from '../../core/shell/busy.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { CloseButtonComponent } from './close-button.component';
import { CustomHandoffSelectionComponent } from './custom-handoff-selection.component';
import { CustomTimeSelectionComponent } from './custom-time-selection.component';

/** The dialog for the hand-off and the time of an order. */
@Component({
  selector: 'app-custom-mode-selection',
  templateUrl: './custom-mode-selection.component.html',
  styleUrl: './custom-mode-selection.component.css',
  imports: [
    BusyDirective,
    CloseButtonComponent,
    CustomHandoffSelectionComponent,
    CustomTimeSelectionComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomModeSelectionComponent extends ModeSelectionBase {
  protected readonly canCancel = !!Environment.canCancelTimeSelection;

  /** Saves the hand-off and the time. Asks for the time only if the current one isn't accepted. */
  override async setHandoffInBasket(): Promise<void> {
    await this.saving.run(async () => {
      await this.writeHandoff();
      await this.writeTime();
    });
  }
}
