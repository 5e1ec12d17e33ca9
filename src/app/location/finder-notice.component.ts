import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Stands where the finder has nothing to list, and says why. What to do about it is put inside. */
@Component({
  selector: 'app-finder-notice',
  imports: [TranslatePipe],
  host: { class: 'empty' },
  template: `
    <div class="tile torn"><img src="assets/images/food/{{ picture() }}.webp" alt="" /></div>
    <h2 class="h5">{{ header() | translate }}</h2>
    <ng-content />
  `,
  styles: '.tile { height: 8rem }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FinderNoticeComponent {
  readonly picture = input.required<string>();
  readonly header = input.required<string>();
}
