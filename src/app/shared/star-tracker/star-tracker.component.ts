import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { CountUpComponent } from '../count-up.component';
import { groupDigits } from '../group-digits';
import { memberPoints } from '../rewards/member-points';
import { StarTrackerStarComponent } from './star-tracker-star.component';
import { StarTrackerService } from './star-tracker.service';

const TIERS = [150, 300, 500];

/** Shows the member's Zivar, and the progress towards each of the three rewards. */
@Component({
  selector: 'app-star-tracker',
  host: { class: 'sky-band' },
  templateUrl: './star-tracker.component.html',
  styleUrl: './star-tracker.component.css',
  imports: [CountUpComponent, RouterLink, StarTrackerStarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StarTrackerComponent {
  /** Whether this is the rewards page, which needs neither a greeting nor a link to itself. */
  readonly rewardsPage = input(false, { transform: booleanAttribute });

  protected readonly tiers = TIERS;
  protected readonly member = toSignal(inject(AppStateSelectors).authentication);
  protected readonly points = memberPoints();
  protected readonly starCountString = computed(() => groupDigits(this.points()));
  /** Counts as 0 until the points are loaded. */
  protected readonly starCount = computed(() => this.points() ?? 0);
  /** Read only once, so that a running animation isn't stopped. */
  protected readonly suppressAnimation = inject(StarTrackerService).isLoaded();
  protected readonly nextTier = computed(() => TIERS.find((tier) => tier > this.starCount()));
  protected readonly missing = computed(() => (this.nextTier() ?? 0) - this.starCount());
}
