import { Directive, OnInit, inject, input, signal } from '@angular/core';
import { LoyaltyStoreOffer } from '../../core/models/reward';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { modalCloser } from '../../core/shell/modal-closer';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { AnyReward } from '../punchh.service';

export interface PunchhRewardDetailsData {
  reward: AnyReward;
  /** Whether the reward costs points, and the member has enough. */
  isUnblocked: boolean;
  /** Whether to show the code instead of the details. */
  scanReward: boolean;
}

/** Time until the turning card shows its other side. */
const TURN_MS = 300;

/** Behaviour of the dialog about one reward: a card with two sides, and the fine print in tabs. */
@Directive()
export abstract class PunchhRewardDetailsBase implements OnInit {
  readonly data = input<PunchhRewardDetailsData>();
  readonly scanRewardAppTab = input(false);

  protected readonly environment = CoreEnvironment;
  protected reward?: AnyReward;
  protected isUnlocked = false;
  protected scanReward?: boolean;
  protected readonly loyaltyData = inject(AppStateSelectors).now().loyaltyPoints;

  protected readonly selectedFinePrintTab = signal('offer-details');
  protected readonly flipCard = signal(false);
  protected readonly wasFlipped = signal(false);
  private readonly close = modalCloser();

  ngOnInit(): void {
    const data = this.data();
    if (!data) return;
    this.reward = data.reward;
    this.isUnlocked = data.isUnblocked;
    this.scanReward = data.scanReward;
  }

  /** Overridden by screens with an image. */
  getRewardImage(): string | undefined {
    return undefined;
  }

  redeemReward(): Promise<void> {
    return this.close(true);
  }

  dismissModal(answer?: unknown): Promise<void> {
    return this.close(answer || undefined);
  }

  flipTheCard(): void {
    this.flipCard.update((isFlipped) => !isFlipped);
    setTimeout(() => this.wasFlipped.set(this.flipCard()), TURN_MS);
  }

  switchTab(id: string): void {
    this.selectedFinePrintTab.set(id);
  }

  getPointsTil(reward: LoyaltyStoreOffer): number {
    return reward.getPrice() - (this.loyaltyData?.currentPoints ?? 0);
  }

  // For other brands.

  /** `selected` names the first tab; the current one is `selectedFinePrintTab`. */
  protected readonly finePrintTabs = [
    { id: 'offer-details', label: 'Offer Details', selected: true },
    { id: 'terms', label: 'Terms & Conditions', selected: false },
  ];
}
