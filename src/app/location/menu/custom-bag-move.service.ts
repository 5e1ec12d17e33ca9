import { Injectable } from '@angular/core';
import { Restaurant } from '../../../core/models/restaurant.model';
import { BagMoveService } from '../../../core/product/bag-move.service';
import { showOrderPlaceToast } from '../../shared/add-item-toast';

/** Tells in the brand's toast where the order is now. */
@Injectable({ providedIn: 'root' })
export class CustomBagMoveService extends BagMoveService {
  protected override tellRestaurant({ streetaddress }: Restaurant): void {
    showOrderPlaceToast(streetaddress);
  }
}
