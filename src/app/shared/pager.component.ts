import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { SlidesComponent } from '../../core/shell/slides.component';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/**
 * The arrows and dots of a carousel. Hidden if all slides are visible at once.
 * `<app-slides #slides>…</app-slides> <app-pager [slides]="slides" label="Categories" />`
 */
@Component({
  selector: 'app-pager',
  host: { '[class]': 'look()' },
  template: `
    @if (stops().length > 1) {
      <button
        type="button"
        class="icon-btn back"
        [class.icon-btn--float]="hasGround(isAtStart())"
        [attr.aria-label]="previousLabel() ?? ('Previous ' + label()).trim()"
        [attr.aria-disabled]="!canGoBack()"
        (click)="goBack()"
      >
        <svg type="arrow-back-24"></svg>
      </button>
      <!-- Screen readers get only the arrows, unless the slides are steps of a sequence. -->
      <span class="dots" [attr.aria-hidden]="look() !== 'steps' || null">
        @for (stop of stops(); track stop) {
          <button
            type="button"
            [attr.tabindex]="look() === 'steps' ? null : -1"
            [attr.aria-label]="'Slide ' + (stop + 1) + ' of ' + $count"
            [attr.aria-current]="stop === slides().activeIndex"
            (click)="slides().slideTo(stop)"
          ></button>
        }
      </span>
      <button
        type="button"
        class="icon-btn next"
        [class.icon-btn--float]="hasGround(isAtEnd())"
        [attr.aria-label]="nextLabel() ?? ('Next ' + label()).trim()"
        [attr.aria-disabled]="!canGoOn()"
        (click)="showNext()"
      >
        <svg type="arrow-forward-24"></svg>
      </button>
    }
  `,
  styleUrl: './pager.component.css',
  imports: [SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PagerComponent {
  readonly slides = input.required<SlidesComponent>();
  /** The noun in the names of the arrows: "Previous Categories", "Next Categories". */
  readonly label = input('');
  /** Complete names for the arrows, used instead of `label`. */
  readonly previousLabel = input<string>();
  readonly nextLabel = input<string>();
  /**
   * - `below` the slides: phones show only the dots, because a finger moves the slides
   * - `beside` the slides: the page puts slides and pager into a grid of three columns
   * - `over` the slides: in a box with `position: relative`
   * - `heading`, beside the title of a row of cards: only the arrows
   * - `steps` of a sequence, below the slides: each dot has a name and a large touch target
   */
  readonly look = input<'below' | 'beside' | 'over' | 'heading' | 'steps'>('below');
  /** Whether the first slide follows the last. */
  readonly round = input(false);

  protected readonly stops = computed(() => Array.from({ length: this.slides().stops() }, (_, index) => index));
  protected readonly isAtStart = computed(() => this.slides().activeIndex === 0);
  protected readonly isAtEnd = computed(() => this.slides().activeIndex >= this.stops().length - 1);
  protected readonly canGoBack = computed(() => this.round() || !this.isAtStart());
  protected readonly canGoOn = computed(() => this.round() || !this.isAtEnd());

  protected goBack(): void {
    if (this.round() && this.isAtStart()) this.slides().slideTo(this.stops().length - 1);
    else this.slides().slidePrev();
  }

  protected showNext(): void {
    if (this.round() && this.isAtEnd()) this.slides().slideTo(0);
    else this.slides().slideNext();
  }

  /** Whether an arrow has a background. Beside a title, only an arrow to a neighbouring slide has one. */
  protected hasGround(isAtEnd: boolean): boolean {
    return this.look() === 'heading' ? !isAtEnd : this.look() !== 'steps';
  }
}
