import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';

/** How many Zivar the member has, and how far she is from each of the three prizes. */
@Component({ selector: 'app-star-tracker', template: '', changeDetection: ChangeDetectionStrategy.OnPush })
export class StarTrackerComponent {
  /** The rewards page greets nobody and needs no hint: it is where they lead. */
  readonly rewardsPage = input(false, { transform: booleanAttribute });
}
