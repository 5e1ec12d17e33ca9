import { Pipe, PipeTransform, inject } from '@angular/core';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { SavedProductService } from '../../shared/saved-products/saved-product.service';

/** Returns the saved product with the same options as the line; `null` if there is none. */
@Pipe({ name: 'basketProductIsSaved' })
export class BasketProductIsSavedPipe implements PipeTransform {
  private readonly savedProducts = inject(SavedProductService);

  async transform(
    line: BasketProduct,
    saved: SavedProduct[] | null | undefined,
    location: Restaurant | null | undefined,
  ): Promise<SavedProduct | null> {
    if (!saved?.length || !location) return null;
    // The heart stays empty if the options can't be loaded.
    return (await this.savedProducts.getSelectedProduct(line, saved, location).catch(() => null)) ?? null;
  }
}
