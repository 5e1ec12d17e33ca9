import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { from } from 'rxjs';
import { parseOfferMetadata } from '../../../../core/models/offer-metadata';
import { BusyDirective } from '../../../../core/shell/busy.directive';
import { modalCloser } from '../../../../core/shell/modal-closer';
import { RemoteConfigService } from '../../../../core/shell/remote-config.service';
import { Saving } from '../../../../core/shell/saving';
import { SvgIconComponent } from '../../../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../../../core/state/app-state-selectors.service';
import { PunchhHelperService } from '../punchh-helper.service';
import { redeemConfirmation } from '../redeem-confirmation';
import { RewardModalData } from '../reward-modal-data';

/** Buttons to use a reward: in an order, or with a code in the restaurant. Both close the dialog around them. */
@Component({
  selector: 'app-common-reward-buttons',
  templateUrl: './common-reward-buttons.component.html',
  styleUrl: './common-reward-buttons.component.css',
  imports: [BusyDirective, SvgIconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CommonRewardButtonsComponent {
  readonly data = input<RewardModalData | null>();

  private readonly helper = inject(PunchhHelperService);
  private readonly router = inject(Router);
  private readonly askToRedeem = redeemConfirmation();
  // Ignores Back, because the dialog around these buttons handles it.
  private readonly close = modalCloser({ insists: true });

  protected readonly basket = toSignal(inject(AppStateSelectors).basket);
  protected readonly inStoreLoyaltyEnabled = toSignal(from(inject(RemoteConfigService).isInStoreLoyaltyEnabled()));
  protected readonly redeeming = new Saving();

  private readonly rewardId = computed(() => {
    const { reward, purchasableReward } = this.data() ?? {};
    return purchasableReward?.getPurchaseId() ?? reward?.getId();
  });

  /** Opens the bag, which applies the reward in the URL. Without a restaurant, opens the finder first. */
  protected async addToOrder(): Promise<void> {
    const page = this.basket()?.restaurant ? '/order/my-bag' : '/';
    const offerParam = this.data() && (parseOfferMetadata(this.data()?.reward?.meta_data)?.keyword ?? '');
    await this.close();
    await this.router.navigate([page], { queryParams: { rewardFlowId: this.rewardId(), offerParam } });
  }

  /** Shows the reward's code. Asks the member first, unless they have already paid for a code. */
  protected async redeemInRestaurant(): Promise<void> {
    const reward = this.data()?.purchasableReward;
    let hasCode = false;
    const isKnown = await this.redeeming.run(async () => {
      hasCode = !!reward && !!(await this.helper.getUnusedCode(reward));
    });
    if (!isKnown) return;
    await this.close();
    const redeemNow = !hasCode && (await this.askToRedeem());
    if (!hasCode && !redeemNow) return;
    // `redeemNow` allows the purchase. It isn't in the URL, which a link, a reload or Back could open again.
    await this.router.navigate(['/rewards/check-in-store'], {
      queryParams: { rewardId: this.rewardId() },
      ...(redeemNow && { state: { redeemNow }, onSameUrlNavigation: 'reload' }),
    });
  }
}
