import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/**
 * Keeps something as a favourite, or lets it go: `<app-heart [on]="isSaved()" label="Save product" (toggled)="save()" />`. Styles
 * may give it another `--heart-size`.
 */
@Component({
  selector: 'app-heart',
  // Heard out here, so that a `ga4Event` on the same element reports the tap before the heart has changed.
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
  /** What a tap does. */
  readonly label = input.required<string>();
  /** What a tap has begun is under way: a ring turns around the heart. (`busy` would lay a veil over it.) */
  readonly waiting = input(false);
  readonly disabled = input(false);
  /** A heart that stands on a picture has a ground of its own. */
  readonly float = input(false);
  readonly toggled = output<Event>();
}
