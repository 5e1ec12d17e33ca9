import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Obstacle } from '../../../core/product/obstacle';
import type { ProductDetailBase } from '../../../core/product/product-detail.base';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { price } from '../../../core/util/price';
import { PricePipe } from '../../../core/util/price.pipe';
import { AnnouncedChangeComponent } from '../../shared/announced-change.component';
import { CustomQuantitySelectorComponent } from '../../shared/custom-quantity-selector.component';
import { calories } from './product-facts';

const OBSTACLES: Record<Obstacle, string> = {
  'sold-out': 'Sold out at this restaurant.',
  'hand-off': 'Not available the way you get your order.',
  time: 'Not available at the time of your order.',
};

/**
 * The bar at the bottom of each product layout: the button that adds or updates the product, and why it is disabled.
 * Before the button, there can be the quantity or the layout's own content. Screen readers announce each new total.
 */
@Component({
  selector: 'app-pdp-bar',
  templateUrl: './pdp-bar.component.html',
  styleUrl: './pdp-bar.component.css',
  imports: [AnnouncedChangeComponent, BusyDirective, PricePipe, CustomQuantitySelectorComponent, TranslatePipe],
})
export class PdpBarComponent {
  readonly layout = input.required<ProductDetailBase>();
  /** The button's text for a new item. */
  readonly addLabel = input('Product.add_to_cart');
  /** Whether the button has only one text: no price, and no action if the product is unavailable. */
  readonly hasOneText = input(false);
  readonly hasQuantity = input(false);

  /** The button's texts: its action, a note that the product is unavailable, or both. */
  protected get labels(): string[] {
    const layout = this.layout();
    const action = layout.basketProduct() ? 'Product.update_item' : this.addLabel();
    if (layout.isAvailable()) return [action];
    const unavailable = 'Product.item_unavailable';
    return layout.basketProduct() && !this.hasOneText() ? [action, unavailable] : [unavailable];
  }

  protected get total(): string {
    const layout = this.layout();
    const { quantity } = layout.productForm().productFormGroup.value;
    const parts = [`${quantity} ${layout.categoryProduct().name}`, price(layout.cost()), calories(layout, quantity)];
    return parts.filter(Boolean).join(', ');
  }

  protected get reason(): string {
    const layout = this.layout();
    const obstacle = layout.obstacle();
    if (obstacle) return OBSTACLES[obstacle];
    if (!layout.hasNestedCustomErrors()) return '';
    const names = layout.findAllInvalidModifierGroups().map(({ title }) => title);
    return names.length ? `Still to choose: ${names.join(', ')}` : '';
  }
}
