import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Fills an empty list or page with a picture, a header, and the content of this element. */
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
  /** The size of the header. */
  readonly size = input<'h4' | 'h5'>('h5');
  /** Another background pattern for the picture. */
  readonly wrap = input<'tile--gingham' | ''>('');
  /** Whether the header is the page's title. */
  readonly isPage = input(false);
}
