import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Stands where there is nothing to show, and says why. What to do about it is put inside. */
@Component({
  selector: 'app-notice',
  imports: [TranslatePipe],
  host: { class: 'empty' },
  template: `
    <div class="tile torn {{ wrap() }}"><img src="assets/images/food/{{ picture() }}.webp" alt="" /></div>
    @if (isPage()) {
      <h1 [class]="size()">{{ header() | translate }}</h1>
    } @else {
      <h2 [class]="size()">{{ header() | translate }}</h2>
    }
    <ng-content />
  `,
  styles: '.tile { height: var(--picture-height, 8rem) }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NoticeComponent {
  readonly picture = input.required<string>();
  readonly header = input.required<string>();
  /** How large the header is. */
  readonly size = input<'h4' | 'h5'>('h5');
  /** What the picture lies on, if not on the usual paper. */
  readonly wrap = input<'tile--gingham' | ''>('');
  /** There is nothing else on the page, which takes its name from here. */
  readonly isPage = input(false);
}
