import { Injectable } from '@angular/core';
import { Restaurant } from '../../../core/models/restaurant.model';
import { BagMoveService } from '../../../core/restaurant-choice/bag-move.service';
import { BAG_TOASTS } from '../../shared/add-item-toast';

/** Shows the order's restaurant in the brand's toast. */
@Injectable({ providedIn: 'root' })
export class CustomBagMoveService extends BagMoveService {
  protected override showRestaurant({ streetaddress }: Restaurant): void {
    BAG_TOASTS.restaurant.show(`Ordering from ${streetaddress}`, 5000);
  }
}
