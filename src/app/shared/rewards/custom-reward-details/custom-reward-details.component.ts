/*
 * Shows one of two layouts from the single `data` input: the offer sheet if `data.reward` is set,
 * otherwise the card of `data.purchasableReward`, and nothing if both are missing. The expiration
 * date and the fine print are computed from `data.reward`, so they follow a change of the input.
 * When the sheet emits `closed`, `dismissModal` closes the dialog.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { modalCloser } from '../../../../core/shell/modal-closer';
import { SvgIconComponent } from '../../../../core/shell/svg-icon.component';
import { PunchhService } from '../../../../punchh/punchh.service';
import { Environment } from '../../../settings/environment';
import { CustomPurchasableRewardCardComponent } from '../custom-purchasable-reward-card/custom-purchasable-reward-card.component';
import { parseDetailsAndTerms } from '../details-and-terms.util';
import { formatDateMMDDYY } from '../format-date-mmddyy.util';
import { memberPoints } from '../member-points';
import { RewardModalData } from '../reward-modal-data';
import { RewardSheetComponent } from '../reward-sheet.component';

/** The dialog with the details of an offer, or of a reward without a price. */
@Component({
  selector: 'app-custom-reward-details',
  template: `
    @if (data()?.reward; as offer) {
      <app-reward-sheet
        heading="OFFER DETAILS"
        kind="offer"
        [name]="offer.getName()"
        [picture]="punchh.getRewardImage(offer)"
        [detailsAndTerms]="detailsAndTerms()"
        [data]="data()"
        (closed)="dismissModal()"
      >
        @if (expiration(); as day) {
          <span class="tag tag--white"><svg type="clock-16"></svg> Expires {{ day }}</span>
        }
      </app-reward-sheet>
    } @else if (data()?.purchasableReward; as reward) {
      <app-custom-purchasable-reward-card [reward]="reward" [loyaltyPoints]="points() ?? 0" [data]="data()" />
    }
  `,
  styleUrl: '../reward-tag.css',
  imports: [CustomPurchasableRewardCardComponent, RewardSheetComponent, SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomRewardDetailsComponent {
  readonly data = input<RewardModalData>();

  protected readonly punchh = inject(PunchhService);
  /**
   * `undefined` until the points are loaded; the template then passes 0 to the card.
   */
  protected readonly points = memberPoints();
  private readonly close = modalCloser();
  /**
   * A missing or invalid date gives an empty text, which is falsy, so the template leaves out the
   * "Expires" tag.
   */
  protected readonly expiration = computed(() => formatDateMMDDYY(this.data()?.reward?.getExpirationDate()));
  /**
   * The limit applies to details and terms separately: in the mobile app, details of 120
   * characters become 92 visible ones and an overflow of 28.
   */
  protected readonly detailsAndTerms = computed(() =>
    parseDetailsAndTerms(this.data()?.reward?.getDescription(), { maxChars: Environment.isMobileApp ? 92 : 200 }),
  );

  protected dismissModal(): Promise<void> {
    return this.close();
  }
}
