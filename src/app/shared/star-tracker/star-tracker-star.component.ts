/*
 * Turns a star count and a reward's price into a percentage that drives the ring's style and its
 * ARIA value. The ring fills until its animation ends; then the star may light up, and the shared
 * tracker remembers that for rings created later.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { StarTrackerService } from './star-tracker.service';

/** The progress towards a reward: a ring that fills, and a star that lights up when the reward is affordable. */
@Component({
  selector: 'app-star-tracker-star',
  host: {
    role: 'progressbar',
    'aria-valuemin': '0',
    'aria-valuemax': '100',
    '[attr.aria-valuenow]': 'isKnown() ? percentage() : null',
    '[attr.aria-label]': 'max() + " Zivar reward"',
    '[style.--part]': 'percentage() + "%"',
    '[class.filling]': 'isKnown() && !animationRun()',
    '[class.reached]': 'starIsActivated()',
    '(animationend)': 'doneAnimating()',
  },
  template: '{{ max() }} <svg type="star-flat"></svg>',
  styleUrl: './star-tracker-star.component.css',
  imports: [SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StarTrackerStarComponent {
  readonly stars = input.required<number | undefined>();
  readonly max = input.required<number>();

  private readonly tracker = inject(StarTrackerService);
  /**
   * Starts as true if the tracker is already loaded, so a later ring skips the filling.
   */
  protected readonly animationRun = signal(this.tracker.isLoaded());
  protected readonly isKnown = computed(() => this.stars() !== undefined);
  /**
   * Limited to 0 to 100: with a `max` of 150, 75 stars give 50 and 200 give 100. `max` must be
   * above 0.
   */
  protected readonly percentage = computed(
    () => (100 * Math.max(0, Math.min(this.stars() ?? 0, this.max()))) / this.max(),
  );
  protected readonly starIsActivated = computed(() => this.animationRun() && this.percentage() === 100);

  protected doneAnimating(): void {
    this.animationRun.set(true);
    this.tracker.setLoaded();
  }
}
