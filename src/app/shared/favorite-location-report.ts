import { inject } from '@angular/core';
import { Restaurant } from '../../core/models/restaurant.model';
import { OutsideServices, brandAnalytics, customerData } from '../analytics/outside-services.service';

/** Returns a function that reports that a member has added a restaurant to the favourites, or removed it. */
export function favoriteLocationReport(): (restaurant: Restaurant, isAdded: boolean) => void {
  const outside = inject(OutsideServices);
  return (restaurant, isAdded) => {
    const event = isAdded ? 'favorite_add' : 'favorite_remove';
    void outside.call(customerData, (service) => service.sendFavoriteLocationToMP(restaurant, isAdded));
    void outside.call(brandAnalytics, (brand) =>
      brand.favoriteEvent(event, restaurant.name, 'location', 'location page'),
    );
  };
}
