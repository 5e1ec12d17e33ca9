import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { SlidesComponent } from '../../core/shell/slides.component';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/**
 * The two arrows and the dots of a carousel: `<app-slides #slides>…</app-slides> <app-pager [slides]="slides" label="Categories" />`.
 * It shows only where there is more than one place to go to.
 */
@Component({
  selector: 'app-pager',
  host: { '[class]': 'look()' },
  template: `
    @if (stops().length > 1) {
      <button
        type="button"
        class="icon-btn back"
        [class.icon-btn--float]="look() !== 'steps'"
        [attr.aria-label]="previousLabel() ?? ('Previous ' + label()).trim()"
        [attr.aria-disabled]="!canGoBack()"
        (click)="goBack()"
      >
        <svg type="arrow-back-24"></svg>
      </button>
      <!-- For whoever can't see the dots, the arrows are enough, unless the slides are steps of one way. -->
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
        [class.icon-btn--float]="look() !== 'steps'"
        [attr.aria-label]="nextLabel() ?? ('Next ' + label()).trim()"
        [attr.aria-disabled]="!canGoOn()"
        (click)="goOn()"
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
  /** What the arrows lead to: "Previous Categories", "Next Categories". */
  readonly label = input('');
  /** The two arrows take these names instead, where they lead to different things. */
  readonly previousLabel = input<string>();
  readonly nextLabel = input<string>();
  /**
   * - `below` the slides: phones, where a finger moves them, show the dots alone
   * - `beside` them: the page puts slides and pager into one grid of three columns
   * - `over` them: in a box with `position: relative`
   * - `heading`, beside the title of a row of cards: the arrows alone
   * - `steps` of one way, below the slides: every dot has a name and room for a thumb
   */
  readonly look = input<'below' | 'beside' | 'over' | 'heading' | 'steps'>('below');
  /** After the last slide comes the first. */
  readonly round = input(false);

  protected readonly stops = computed(() => Array.from({ length: this.slides().stops() }, (_, index) => index));
  protected readonly canGoBack = computed(() => this.round() || this.slides().activeIndex > 0);
  protected readonly canGoOn = computed(() => this.round() || !this.isAtEnd());
  private readonly isAtEnd = computed(() => this.slides().activeIndex >= this.stops().length - 1);

  protected goBack(): void {
    if (this.round() && this.slides().activeIndex === 0) this.slides().slideTo(this.stops().length - 1);
    else this.slides().slidePrev();
  }

  protected goOn(): void {
    if (this.round() && this.isAtEnd()) this.slides().slideTo(0);
    else this.slides().slideNext();
  }
}
