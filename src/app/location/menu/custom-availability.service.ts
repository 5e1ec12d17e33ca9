import { Injectable } from '@angular/core';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { AvailabilityService } from '../../../core/restaurant-choice/availability.service';

/** Starts the removal of each line only after the previous one has ended. */
@Injectable({ providedIn: 'root' })
export class CustomAvailabilityService extends AvailabilityService {
  override async removeItems(lines: BasketProduct[]): Promise<string[]> {
    const removed: string[] = [];
    for (const line of lines) if (await this.remove(line)) removed.push(line.name);
    return removed;
  }
}
