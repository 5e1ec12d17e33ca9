/*
 * Shows groups of rewards as slides, with a row of chips to switch between them. Chips and slides
 * share one index, `currentTab`: a tap or a swipe sets it, and the chips read it to mark the
 * selected one. When new groups arrive, the index is worked out again from the header that was
 * selected. Choosing a card only emits the reward, and the parent decides what happens next.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, output, viewChild } from '@angular/core';
import { OloReward } from '../../../core/models/olo-reward.model';
import { SlideOptions, SlidesComponent } from '../../../core/shell/slides.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { keepSlide } from '../../shared/keep-slide';
import { CustomRewardCardComponent } from '../../shared/rewards/custom-reward-card/custom-reward-card.component';
import { OFFERS_TAB, RewardGroup } from '../../shared/rewards/reward-group.model';

/** The rewards that the bag accepts, in a tab for each price, and the offers in another. */
@Component({
  selector: 'app-reward-list',
  template: `
    <div>
      <h2 class="h5">Available Rewards and Offers</h2>
      <p class="p3 soft">To redeem, apply this Reward in your bag.</p>
    </div>
    <div class="chips" role="group" aria-label="Rewards and Offers">
      @for (tab of tabs(); track tab.header) {
        @let isSelected = $index === currentTab();
        @let price = getRewardStarsRequired(tab);
        <button
          type="button"
          class="chip"
          [attr.aria-pressed]="isSelected"
          [attr.aria-label]="
            tab.header + (price ? ' Star rewards' : '') + (isSelected ? ', selected' : ', double tap to activate')
          "
          (click)="switchRewardTab($index)"
        >
          {{ tab.header }}
          @if (price) {
            <svg type="star-flat"></svg>
          }
        </button>
      }
    </div>
    <app-slides
      aria-label="Available Rewards and Offers"
      [options]="slideOptions"
      (slideChange)="switchRewardTab($event)"
    >
      @for (tab of tabs(); track tab.header) {
        <ul>
          @for (reward of tab.associatedRewards; track $index) {
            <li>
              <app-custom-reward-card
                bagReward
                [reward]="reward"
                [rewardsRequired]="getRewardStarsRequired(tab)"
                [isSelected]="reward.reference === applied()"
                (activateReward)="selectReward.emit(reward)"
              />
            </li>
          }
        </ul>
      }
    </app-slides>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
      min-width: 0;
    }
    p {
      margin-top: var(--space-1);
    }
    .chips {
      flex-wrap: wrap;
    }
    .chip > .icon {
      color: var(--color-star-mark);
    }
    /* Room for the focus ring. */
    app-slides {
      margin: calc(-1 * var(--space-1));
    }
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 25em), 1fr));
      align-content: start;
      gap: var(--space-3);
      padding: var(--space-1);
      list-style: none;
    }
  `,
  imports: [CustomRewardCardComponent, SlidesComponent, SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RewardListComponent {
  /**
   * Headers must be unique: the template tracks the groups by them, and the selected tab is found
   * again by its header.
   */
  readonly tabs = input.required<RewardGroup<OloReward>[]>();
  /** The `reference` of the applied reward. */
  readonly applied = input<string>();
  readonly selectReward = output<OloReward>();

  protected readonly slideOptions: SlideOptions = { autoHeight: true };
  private readonly slides = viewChild(SlidesComponent);
  /**
   * Depends on `tabs` alone, so a tap or swipe doesn't trigger a new computation of `currentTab`.
   */
  private readonly headers = computed(() => this.tabs().map(({ header }) => header));
  /** Keeps the selected tab when the list is loaded again. */
  protected readonly currentTab = linkedSignal<string[], number>({
    source: this.headers,
    // `previous` holds the old headers and the old index, which together give the old header. On
    // the first run there is none, so the offers are selected.
    computation: (headers, previous) => {
      const chosen = previous ? previous.source[previous.value] : OFFERS_TAB;
      // With the headers "40" and "80" and index 1, "80" was selected. If "40" is then gone, "80"
      // is found at index 0 and stays selected. A header that no longer exists gives -1, which
      // becomes 0, the first tab.
      return Math.max(headers.indexOf(chosen), 0);
    },
  });

  constructor() {
    // Passes the signals and not their values, because `viewChild` has no result before the
    // template is rendered.
    keepSlide(this.slides, this.currentTab);
  }

  /**
   * Called by the chips and by the slides. Setting the index that is already current notifies
   * nobody, so a slide change that follows a tap has no further effect.
   */
  protected switchRewardTab(index: number): void {
    this.currentTab.set(index);
  }

  /** Returns 0 for offers, whose header is not a number. */
  protected getRewardStarsRequired({ header }: RewardGroup<OloReward>): number {
    // "40" gives 40. Text without a leading number gives `NaN`, which `||` turns into 0, and the
    // template then leaves out the star and the words " Star rewards".
    return parseInt(header, 10) || 0;
  }
}
