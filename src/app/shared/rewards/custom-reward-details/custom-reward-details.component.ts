import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RewardModalData } from '../reward-modal-data';

/** All about an offer, in a dialog. */
@Component({ selector: 'app-custom-reward-details', template: '', changeDetection: ChangeDetectionStrategy.OnPush })
export class CustomRewardDetailsComponent {
  readonly data = input<RewardModalData>();
}
