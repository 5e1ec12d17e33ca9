import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/**
 * A button that adds or removes a favourite: `<app-heart [on]="isSaved()" label="Save product" (toggled)="save()" />`.
 * Styles can set `--heart-size`.
 */
@Component({
  selector: 'app-heart',
  // The host handles the click, so that a `ga4Event` on the same element reports it before the heart changes.
  host: { '(click)': 'disabled() || toggled.emit($event)' },
  template: `
    <button
      type="button"
      class="icon-btn heart"
      [class.icon-btn--float]="float()"
      [attr.aria-label]="label()"
      [attr.aria-busy]="waiting() || null"
      [title]="label()"
      [disabled]="disabled()"
    >
      <svg [type]="on() ? 'favorite-filled-32' : 'favorite-32'"></svg>
      @if (waiting()) {
        <i class="ring"></i>
      }
    </button>
  `,
  imports: [SvgIconComponent],
  styles: `
    :host {
      display: contents;
    }
    .icon,
    .ring {
      grid-area: 1 / 1;
    }
    .ring {
      width: var(--touch);
      height: var(--touch);
    }
    .icon {
      width: var(--heart-size, 2rem);
      height: var(--heart-size, 2rem);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeartComponent {
  readonly on = input.required<boolean>();
  /** Says what a tap does. */
  readonly label = input.required<string>();
  /** Whether to show a ring around the heart while a change is saved. (`busy` would cover the heart.) */
  readonly waiting = input(false);
  readonly disabled = input(false);
  /** Whether the heart has its own background, for use on a picture. */
  readonly float = input(false);
  readonly toggled = output<Event>();
}
