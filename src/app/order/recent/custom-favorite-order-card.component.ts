import { Component, input } from '@angular/core';
import { FavoriteOrder } from '../../../core/models/favorite-order.model';
import { Restaurant } from '../../../core/models/restaurant.model';

/** One favourite order: a tile in a row of them, or all its lines. */
@Component({ selector: 'app-custom-favorite-order-card', template: '' })
export class CustomFavoriteOrderCardComponent {
  readonly favoriteOrder = input.required<FavoriteOrder>();
  readonly storeInfo = input<Restaurant | null>();
  /** All lines in place of the tile. */
  readonly isModal = input(false);
}
