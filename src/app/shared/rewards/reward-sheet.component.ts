/*
 * Holds the inputs and the two display flags for a layout that the dialogs of rewards and offers
 * can share. The texts arrive ready for display and already cut, so the parent decides on the
 * lengths. The sheet doesn't close the dialog itself but emits `closed` and leaves that to the
 * parent.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { from } from 'rxjs';
import { RemoteConfigService } from '../../../core/shell/remote-config.service';
import { CloseButtonComponent } from '../close-button.component';
import { FoodTileComponent } from '../food-tile.component';
import { wideWindow } from '../wide-window';
import { CommonRewardButtonsComponent } from './common-reward-buttons/common-reward-buttons.component';
import { DetailsAndTerms } from './details-and-terms.util';
import { RewardFinePrintComponent } from './reward-fine-print.component';
import { RewardModalData } from './reward-modal-data';

/** The layout for the details of rewards and offers. The parent adds the tag on the picture. */
@Component({
  selector: 'app-reward-sheet',
  templateUrl: './reward-sheet.component.html',
  styleUrl: './reward-sheet.component.css',
  imports: [
    CloseButtonComponent,
    CommonRewardButtonsComponent,
    FoodTileComponent,
    RewardFinePrintComponent,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RewardSheetComponent {
  /**
   * Required inputs have no value during construction, and reading one there throws.
   */
  readonly heading = input.required<string>();
  readonly kind = input.required<'reward' | 'offer'>();
  readonly name = input.required<string>();
  readonly picture = input.required<string>();
  readonly detailsAndTerms = input.required<DetailsAndTerms>();
  readonly data = input<RewardModalData | null>();
  readonly closed = output<void>();

  protected readonly isWide = wideWindow();
  /**
   * `undefined` until the setting arrives, so the template sees a falsy value at first.
   */
  protected readonly inStoreLoyaltyEnabled = toSignal(from(inject(RemoteConfigService).isInStoreLoyaltyEnabled()));
}
