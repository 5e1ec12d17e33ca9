import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RewardModalData } from '../reward-modal-data';

/** All about a reward that is bought with Zivar, in a dialog. */
@Component({
  selector: 'app-custom-purchasable-reward-card',
  template: '',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomPurchasableRewardCardComponent {
  readonly data = input<RewardModalData>();
}
