import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ModeSelectionBase } from '../../core/handoff/mode-selection.base';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { BusyDirective } from '../../core/shell/busy.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { CustomHandoffSelectionComponent } from './custom-handoff-selection.component';
import { CustomTimeSelectionComponent } from './custom-time-selection.component';

/** The app's modal for the hand-off and the time of an order. */
@Component({
  selector: 'app-custom-mode-selection',
  templateUrl: './custom-mode-selection.component.html',
  styleUrl: './custom-mode-selection.component.css',
  imports: [
    BusyDirective,
    CustomHandoffSelectionComponent,
    CustomTimeSelectionComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomModeSelectionComponent extends ModeSelectionBase {
  protected readonly canCancel = !!CoreEnvironment.canCancelTimeSelection;

  /** The time is chosen on its own step, never after the hand-off. */
  override setHandoffInBasket(): Promise<void> {
    return this.save(async () => {
      await this.writeHandoff();
      await this.writeTime();
    });
  }
}
