import { Component, input } from '@angular/core';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';

/** One placed order: a tile in a row of them, or all that there is to know about it. */
@Component({ selector: 'app-custom-recent-order-card', template: '' })
export class CustomRecentOrderCardComponent {
  readonly order = input.required<Order>();
  readonly selectedLocation = input<Restaurant | null>();
  /** The whole order in place of the tile. */
  readonly isModal = input(false);
}
