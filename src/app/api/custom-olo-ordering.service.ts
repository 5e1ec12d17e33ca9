import { Injectable } from '@angular/core';
import { RestaurantRef } from '../../core/api/olo-basket-client.base';
import { OloOrderingService } from '../../core/api/olo-ordering.service';
import { Menu } from '../../core/models/menu.model';

/** The brand's ordering client, an instance of its own beside the core's. */
@Injectable({ providedIn: 'root' })
export class CustomOloOrderingService extends OloOrderingService {
  /** A menu that never waits for an identical request in flight; with `refresh` it comes from the server for certain. */
  localMenu(restaurant: RestaurantRef, { refresh = false } = {}): Promise<Menu> {
    return this.requestMenu(restaurant, { headers: [['ui-update-cache', refresh ? '1' : '0']] });
  }
}
