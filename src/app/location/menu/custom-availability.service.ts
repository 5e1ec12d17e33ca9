import { Injectable } from '@angular/core';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { AvailabilityService } from '../../../core/product/availability.service';

/** Takes lines out of the basket one after another: each deletion begins with the basket that the last one left. */
@Injectable({ providedIn: 'root' })
export class CustomAvailabilityService extends AvailabilityService {
  override async removeItems(lines: BasketProduct[]): Promise<string[]> {
    const removed: string[] = [];
    for (const line of lines) if (await this.remove(line)) removed.push(line.name);
    return removed;
  }
}
