import { ChangeDetectionStrategy, Component, afterRenderEffect, input, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { PagerComponent } from '../../shared/pager.component';

/** Cards side by side below a title. Shapes keep their place until they come; without any, a guest is led to new ones. */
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
  /** What one card stands for, in the names of the arrows. */
  readonly item = input.required<string>();
  /** Unknown as long as the cards may still come. */
  readonly count = input<number>();
  /** Without a text an empty row takes no room. */
  readonly emptyText = input('');
  readonly noItemsUrl = input('/');
  /** The button of the main row is the most prominent one of the page. */
  readonly isMain = input(false);
  private readonly slides = viewChild(SlidesComponent);

  constructor() {
    // The browser keeps the old first card in view, and what is new would come to stand out of sight before it.
    afterRenderEffect(() => {
      const slides = this.slides();
      if (this.count() && slides?.activeIndex === 0) slides.update();
    });
  }
}
