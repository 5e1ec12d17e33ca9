import { Injectable } from '@angular/core';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { AvailabilityService } from '../../../core/product/availability.service';

/**
 * Removes lines from the basket one at a time, because each removal needs the basket that the previous one has
 * returned.
 */
@Injectable({ providedIn: 'root' })
export class CustomAvailabilityService extends AvailabilityService {
  override async removeItems(lines: BasketProduct[]): Promise<string[]> {
    const removed: string[] = [];
    for (const line of lines) if (await this.remove(line)) removed.push(line.name);
    return removed;
  }
}
