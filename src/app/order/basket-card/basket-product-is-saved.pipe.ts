import { Pipe, PipeTransform, inject } from '@angular/core';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { SavedProductService } from '../../shared/saved-products/saved-product.service';

/** The member's saved product that equals a line, options included; null when there is none. */
@Pipe({ name: 'basketProductIsSaved' })
export class BasketProductIsSavedPipe implements PipeTransform {
  private readonly savedProducts = inject(SavedProductService);

  async transform(
    line: BasketProduct,
    saved: SavedProduct[] | null | undefined,
    location: Restaurant | null | undefined,
  ): Promise<SavedProduct | null> {
    if (!saved?.length || !location) return null;
    // The heart stays empty when the options can't be read.
    return (await this.savedProducts.getSelectedProduct(line, saved, location).catch(() => null)) ?? null;
  }
}
