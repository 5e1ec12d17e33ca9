import { Injectable } from '@angular/core';
import { RestaurantRef } from '../../core/api/olo-basket-client.base';
import { OloOrderingService } from '../../core/api/olo-ordering.service';
import { Menu } from '../../core/models/menu.model';

/** The brand's ordering client, which exists in addition to the core's. */
@Injectable({ providedIn: 'root' })
export class CustomOloOrderingService extends OloOrderingService {
  /** Requests a menu without sharing an identical running request. `refresh` ignores the cached menu. */
  localMenu(restaurant: RestaurantRef, { refresh = false } = {}): Promise<Menu> {
    return this.requestMenu(restaurant, { headers: [['ui-update-cache', refresh ? '1' : '0']] });
  }
}
