import { ChangeDetectionStrategy, Component, afterRenderEffect, input, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { PagerComponent } from '../../shared/pager.component';

/** A title and a row of cards, with placeholders until the cards are loaded. If there are none, shows `emptyText`. */
@Component({
  selector: 'app-card-row',
  host: { '[class.is-empty]': 'count() === 0' },
  templateUrl: './card-row.component.html',
  styleUrl: './card-row.component.css',
  imports: [PagerComponent, RouterLink, SlidesComponent, SvgIconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CardRowComponent {
  readonly header = input.required<string>();
  /** The name of a card's content, for the labels of the arrows. */
  readonly item = input.required<string>();
  /** `undefined` while the cards are loading. */
  readonly count = input<number>();
  /** Without this text, an empty row is hidden. */
  readonly emptyText = input('');
  readonly noItemsUrl = input('/');
  /** Whether the button of an empty row is filled, not quiet. */
  readonly isMain = input(false);
  private readonly slides = viewChild(SlidesComponent);

  constructor() {
    // The browser keeps the old first card in view, so scroll to new cards that were added before it.
    afterRenderEffect(() => {
      const slides = this.slides();
      if (this.count() && slides?.activeIndex === 0) slides.update();
    });
  }
}
