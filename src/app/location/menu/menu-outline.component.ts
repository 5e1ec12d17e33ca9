import { ChangeDetectionStrategy, Component, ElementRef, inject } from '@angular/core';
import { wideWindow } from '../../shared/wide-window';
import { isBreakfastTime } from './breakfast-time';

/**
 * Placeholders for the menu while its data is loading. At the app's start, shows a copy of the first dishes instead, if
 * index.html already shows them: see first-dishes.ts.
 */
@Component({
  selector: 'app-menu-outline',
  template: `
    @if (!hasDishes) {
      <p class="order-line"><span class="skeleton"></span></p>
      <div class="page">
        <div class="head">
          <div class="h3 page-title">Menu</div>
          <span class="icon-btn"></span>
          <p class="p3">{{ isBreakfast ? '&nbsp;' : '' }}</p>
          <div class="bar">
            <div class="chips">
              @for (chip of [1, 2, 3, 4]; track chip) {
                <span class="skeleton"></span>
              }
            </div>
          </div>
        </div>
        @if (isWide()) {
          <div class="featured skeleton"></div>
        }
        <section>
          <div class="about skeleton"></div>
          <div class="grid">
            @for (card of [1, 2, 3, 4, 5, 6]; track card) {
              <div class="skeleton"></div>
            }
          </div>
        </section>
      </div>
    }
  `,
  styleUrls: ['./menu-layout.css', './product-grid.css', './menu-outline.component.css', './menu-kiosk.css'],
  host: { role: 'status', 'aria-label': 'Loading the menu' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MenuOutlineComponent {
  protected readonly isWide = wideWindow();
  protected readonly isBreakfast = isBreakfastTime(new Date());
  protected readonly hasDishes: boolean;

  constructor() {
    const dishes = document.querySelector('#outline .product-card')?.closest('.menu-shape');
    this.hasDishes = !!dishes;
    if (!dishes) return;
    const { nativeElement: host } = inject<ElementRef<HTMLElement>>(ElementRef);
    host.className = dishes.className;
    host.append(...dishes.cloneNode(true).childNodes);
  }
}
