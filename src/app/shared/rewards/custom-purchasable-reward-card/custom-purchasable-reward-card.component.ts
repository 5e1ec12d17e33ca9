import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { PunchhRedeemable } from '../../../../core/models/punchh.model';
import { modalCloser } from '../../../../core/shell/modal-closer';
import { SvgIconComponent } from '../../../../core/shell/svg-icon.component';
import { EventStateActions } from '../../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../../core/state/event.models';
import { PurchasableRewardCardBase } from '../../../../punchh/purchasable-reward-card.base';
import { Environment } from '../../../settings/environment';
import { parseDetailsAndTerms } from '../details-and-terms.util';
import { RewardModalData } from '../reward-modal-data';
import { RewardSheetComponent } from '../reward-sheet.component';

/** The dialog with the details of a reward that costs Zivar. */
@Component({
  selector: 'app-custom-purchasable-reward-card',
  template: `
    @if (shownReward(); as reward) {
      <app-reward-sheet
        heading="REWARD DETAILS"
        kind="reward"
        [name]="reward.getName()"
        [picture]="getRewardImage()"
        [detailsAndTerms]="detailsAndTerms()"
        [data]="data()"
        (closed)="dismissModal(reward)"
      >
        <span class="pill"><svg type="star-flat"></svg> {{ reward.getPrice() }} Zivar</span>
      </app-reward-sheet>
    }
  `,
  styleUrl: '../reward-tag.css',
  imports: [RewardSheetComponent, SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomPurchasableRewardCardComponent extends PurchasableRewardCardBase {
  readonly data = input<RewardModalData>();

  private readonly events = inject(EventStateActions);
  private readonly close = modalCloser();
  protected readonly detailsAndTerms = computed(() =>
    parseDetailsAndTerms(this.shownReward()?.getDescription(), {
      maxChars: Environment.isMobileApp ? 128 : 200,
      defaultTerms: '[Terms go here]',
    }),
  );

  protected override shownReward(): PunchhRedeemable | null | undefined {
    return this.data()?.purchasableReward ?? this.reward();
  }

  protected async dismissModal(reward: PunchhRedeemable): Promise<void> {
    const name = reward.getName();
    this.events.genericEvent(
      new GenericTrackingEvent({
        event: 'reward_dashboard_start_new_order_select',
        category: 'reward_dashboard_start_new_order',
        action: 'select',
        label: name,
        params: { reward_name: name },
      }),
    );
    await this.close();
  }
}
