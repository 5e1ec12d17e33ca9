import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { ProductClickedEvent } from '../../../core/state/event.models';
import { CustomFeaturedProductCardComponent } from '../../shared/custom-featured-product-card.component';
import { PagerComponent } from '../../shared/pager.component';

/** A product with the URL of its page. */
export interface FeaturedProduct {
  product: Product;
  route: string;
}

/** The restaurant's featured products, one large card at a time. */
@Component({
  selector: 'app-featured-products',
  template: `
    <app-slides #slides aria-label="Featured">
      @for (card of cards(); track card.product.id) {
        <app-custom-featured-product-card
          [context]="context"
          [product]="card.product"
          [imagePath]="imagePath()"
          [location]="location()"
          [buttonClickRoute]="card.route"
          [ariaLabel]="'Add ' + card.product.name + ' to Order'"
        />
      }
    </app-slides>
    <app-pager look="over" label="Featured Item" [round]="true" [slides]="slides" />
  `,
  styles: ':host { display: contents }',
  imports: [CustomFeaturedProductCardComponent, PagerComponent, SlidesComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeaturedProductsComponent {
  readonly cards = input.required<FeaturedProduct[]>();
  readonly imagePath = input<string | null>();
  readonly location = input<Restaurant | null>();
  /** The list's name in analytics. */
  protected readonly context = ProductClickedEvent.FEATURED;
}
