import { CurrencyPipe } from '@angular/common';
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Obstacle, ProductDetailBase } from '../../../core/product/product-detail.base';
import { BusyDirective } from '../../../core/shell/busy.directive';

const OBSTACLES: Record<Obstacle, string> = {
  'sold-out': 'Sold out at this restaurant.',
  'hand-off': 'Not available the way you get your order.',
  time: 'Not available at the time of your order.',
};

/**
 * The bar at the lower edge of every product layout: the button that puts the product into the bag, why it doesn't work if it
 * doesn't, and before it whatever the layout places there.
 */
@Component({
  selector: 'app-pdp-bar',
  templateUrl: './pdp-bar.component.html',
  styleUrl: './pdp-bar.component.css',
  imports: [BusyDirective, CurrencyPipe, TranslatePipe],
})
export class PdpBarComponent {
  readonly layout = input.required<ProductDetailBase>();
  /** The word for a new item. */
  readonly addLabel = input('add_to_cart');
  /** Repeats the price in the button. */
  readonly hasPrice = input(false);

  protected reason(): string {
    const layout = this.layout();
    if (!layout.basket()) return 'This restaurant takes no orders right now.';
    const obstacle = layout.obstacle();
    if (obstacle) return OBSTACLES[obstacle];
    if (!layout.hasNestedCustomErrors()) return '';
    const names = layout.findAllInvalidModifierGroups().map(({ value }) => value.description);
    return names.length ? `Still to choose: ${names.join(', ')}` : '';
  }
}
