import { Injectable, inject } from '@angular/core';
import { PlatformClient } from '../../../core/api/platform-client.service';
import { BagService } from '../../../core/bag/bag.service';
import { modelsOf } from '../../../core/models/base.model';
import { Product } from '../../../core/models/product.model';
import { Logger } from '../../../core/util/logger.service';
import { Environment } from '../../settings/environment';

const logger = new Logger('ComboService');

/** Loads suggestions for a product. */
@Injectable({ providedIn: 'root' })
export class ComboService {
  private readonly platform = inject(PlatformClient);
  private readonly bag = inject(BagService);

  /**
   * Returns the suggested products that the selected menu has. After a failure returns `undefined`, because these are
   * only suggestions.
   */
  async getPDPCrossSells(productSlug: string, basketId: string): Promise<Product[] | undefined> {
    const { apiBaseUrl, apiClientId = '' } = Environment;
    try {
      const { suggestedProducts } = await this.platform.send<{ suggestedProducts: object[] | null }>(
        'get',
        `${apiBaseUrl}/passive-cross-sell`,
        {
          query: [
            ['clientid', apiClientId],
            ['productSlug', productSlug],
            ['basketId', basketId],
          ],
        },
      );
      return modelsOf(Product, suggestedProducts).flatMap((product) => this.bag.getMenuProduct(product) ?? []);
    } catch (failure) {
      logger.error('There is no suggestion for this product', failure);
      return undefined;
    }
  }
}
