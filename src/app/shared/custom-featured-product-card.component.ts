import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ProductCardBase } from '../../core/menu/product-card.base';
import { price } from '../../core/util/price';
import { FoodTileComponent } from './food-tile.component';
import { patternClass } from './tile-pattern';

/** A featured product, as wide as the page. */
@Component({
  selector: 'app-custom-featured-product-card',
  templateUrl: './custom-featured-product-card.component.html',
  styleUrl: './custom-featured-product-card.component.css',
  imports: [FoodTileComponent, RouterLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomFeaturedProductCardComponent extends ProductCardBase {
  /** The URL of the product's page. */
  readonly buttonClickRoute = input('');

  protected readonly category = computed(() => this.product()?.category_slug);
  protected readonly wrap = computed(() => patternClass(this.category()));
  protected readonly facts = computed(() => {
    const { cost, basecalories, nocaloriesprovided } = this.product()!;
    return (cost ? `${price(cost)} | ` : '') + (basecalories && !nocaloriesprovided ? `${basecalories} cals` : '');
  });
}
