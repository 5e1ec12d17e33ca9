import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  output,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { tellGuest } from '../../../../core/facade/alerts';
import { texts } from '../../../../core/i18n/texts';
import { parseOfferMetadata } from '../../../../core/models/offer-metadata';
import { OloReward } from '../../../../core/models/olo-reward.model';
import { PunchhRedeemable, PunchhReward } from '../../../../core/models/punchh.model';
import { Modals } from '../../../../core/shell/modals';
import { SvgIconComponent } from '../../../../core/shell/svg-icon.component';
import { EventStateActions } from '../../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../../core/state/event.models';
import { RewardCardBase } from '../../../../punchh/reward-card.base';
import { FoodTileComponent } from '../../food-tile.component';
import { wideWindow } from '../../wide-window';
import { formatDateMMDDYY } from '../format-date-mmddyy.util';
import { MemberReward } from '../punchh-helper.service';
import { RewardParamsService } from '../reward-params.service';
import { showRewardDetails } from '../show-reward-details';

/** The card of a reward or offer. Opens its details on the rewards page, and applies or removes it in the bag. */
@Component({
  selector: 'app-custom-reward-card',
  templateUrl: './custom-reward-card.component.html',
  styleUrl: './custom-reward-card.component.css',
  imports: [FoodTileComponent, SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomRewardCardComponent extends RewardCardBase<MemberReward | OloReward> {
  readonly bagReward = input(false, { transform: booleanAttribute });
  /** Whether the reward is applied to the bag. */
  readonly isSelected = input(false, { transform: booleanAttribute });
  /** The price, if the reward itself doesn't contain it. */
  readonly rewardsRequired = input(0);
  /** Emits after a tap on the card in the bag. */
  readonly activateReward = output<void>();

  private readonly events = inject(EventStateActions);
  /** A signal, because the query can change while the page is open. */
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap);
  private readonly links = inject(RewardParamsService);
  private readonly modals = new Modals();
  private readonly text = texts('Alert_Action.punchh_too_many_attempts');

  private readonly isWideWindow = wideWindow();
  /** Whether to show a large picture. The bag has only rows. */
  protected readonly isLarge = computed(() => this.isWideWindow() && !this.bagReward());
  private readonly onSale = computed(() => {
    const reward = this.reward();
    return reward instanceof PunchhRedeemable ? reward : null;
  });
  protected readonly price = computed(() => this.rewardsRequired() || this.onSale()?.getPrice() || 0);
  /** Whether the member can afford the reward. Rewards in the bag were already checked. */
  protected readonly isUnlocked = computed(() => !this.onSale() || this.price() <= this.loyaltyPoints());
  protected readonly expiration = computed(() => {
    const reward = this.reward();
    return reward && !(reward instanceof PunchhRedeemable) ? formatDateMMDDYY(reward.getExpirationDate()) : '';
  });
  protected readonly action = computed(() => {
    if (this.bagReward()) return this.isSelected() ? 'Remove' : 'Redeem';
    return this.isLarge() || this.price() ? 'View Details' : 'View Offer';
  });
  /** The action for screen readers. Ends with "Reward" or "Offer" if a free item in the bag may have the same name. */
  protected readonly actionLabel = computed(() => {
    const kind = this.price() ? ' Reward' : ' Offer';
    return `${this.action()} ${this.reward()?.getName()}${this.isSelected() ? kind : ''}`;
  });

  constructor() {
    super();
    const linked = toSignal(this.links.offerParams$);
    effect(() => {
      const reward = this.reward();
      if (!linked() || !reward || reward instanceof OloReward) return;
      const { keyword } = parseOfferMetadata(reward.meta_data) ?? {};
      untracked(() => this.links.takeOffer(keyword) && void this.openModal({ isReported: false }));
    });
  }

  protected choose(): void {
    if (this.bagReward()) this.activateReward.emit();
    else void this.openModal();
  }

  /** Opens the details. Doesn't report them if a link has opened them. */
  private async openModal({ isReported = true } = {}): Promise<void> {
    try {
      if (isReported) this.logRewardViewed();
      await this.openCustomRewardModal();
    } catch {
      void tellGuest(this.actions, {
        title: this.text('title'),
        subTitle: this.text('subtitle'),
        text: this.text('description'),
        button: this.text('button_label'),
      });
    }
  }

  private openCustomRewardModal(): Promise<void> {
    const reward = this.reward();
    const inStore = !!this.query()?.get('inStore');
    const purchasableReward = this.onSale();
    const offer = purchasableReward || reward instanceof OloReward ? null : (reward as PunchhReward);
    return showRewardDetails(this.modals, {
      purchasableReward,
      reward: offer,
      scanReward: false,
      inStore,
      isLocked: !this.isUnlocked(),
    });
  }

  private logRewardViewed(): void {
    const name = this.reward()?.getName();
    const price = this.onSale()?.getPrice();
    this.events.genericEvent(
      new GenericTrackingEvent({
        event: 'reward_dashboard_reward_view',
        category: 'reward_dashboard',
        action: 'select',
        label: price === undefined ? name : `${name} | ${price}`,
        params: { reward_name: name, ...(price !== undefined && { point_value: price }) },
      }),
    );
  }
}
