import { ChangeDetectionStrategy, Component } from '@angular/core';
import { wideWindow } from '../../shared/wide-window';

/** Placeholders for the menu while its data is loading. */
@Component({
  selector: 'app-menu-outline',
  template: `
    <p class="order-line"><span class="skeleton"></span></p>
    <div class="page">
      <div class="head">
        <div class="h3 page-title">Menu</div>
        <span class="icon-btn"></span>
        <p class="p3">&nbsp;</p>
        <div class="bar">
          <div class="chips">
            @for (width of [6.5, 6, 6, 7]; track $index) {
              <span class="chip skeleton" [style.width.rem]="width"></span>
            }
          </div>
        </div>
      </div>
      @if (isWide()) {
        <div class="featured skeleton"></div>
      }
      <div class="about skeleton"></div>
      <div class="grid">
        @for (card of [1, 2, 3, 4, 5, 6]; track card) {
          <div class="skeleton"></div>
        }
      </div>
    </div>
  `,
  styleUrls: ['./menu-layout.css', './product-grid.css', './menu-outline.component.css'],
  host: { role: 'status', 'aria-label': 'Loading the menu' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MenuOutlineComponent {
  protected readonly isWide = wideWindow();
}
