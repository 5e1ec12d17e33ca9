import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { BusyDirective } from '../../core/shell/busy.directive';
import { Saving } from '../../core/shell/saving';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { KeepFocusDirective } from '../shared/keep-focus.directive';

/** A list of a member's saved items, with a heading. The content is an `li` for each item. */
@Component({
  selector: 'app-saved-list',
  template: `
    <section keepFocus="li" [busy]="removal().isRunning()">
      <h2>{{ title() }}</h2>
      @if (hint()) {
        <p class="soft p3">{{ hint() }}</p>
      }
      @if (removal().failure(); as text) {
        <p class="note note--error" role="alert"><svg type="alert-16"></svg>{{ text }}</p>
      }
      @if (count() === null) {
        <div class="skeleton" role="status" aria-label="Loading"></div>
      } @else if (count()) {
        <ul class="saved">
          <ng-content />
        </ul>
      }
    </section>
  `,
  imports: [BusyDirective, KeepFocusDirective, SvgIconComponent],
  styles: `
    section {
      position: relative;
    }
    .note {
      margin-bottom: var(--space-3);
    }
    .skeleton {
      height: 4.25rem;
      border-radius: var(--radius-l);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SavedListComponent {
  readonly title = input.required<string>();
  readonly hint = input('');
  /** `null` while the list is loading. */
  readonly count = input.required<number | null>();
  /** The state of the removal of an item. */
  readonly removal = input.required<Saving>();
}
