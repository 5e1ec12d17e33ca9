import { inject } from '@angular/core';
import { Restaurant } from '../../core/models/restaurant.model';
import { OutsideServices, brandAnalytics, customerData } from '../analytics/outside-services.service';

/** Tells the business of a restaurant that has become a favourite on the finder, or is none any more. */
export function favoriteLocationReport(): (restaurant: Restaurant, isAdded: boolean) => void {
  const outside = inject(OutsideServices);
  return (restaurant, isAdded) => {
    const event = isAdded ? 'favorite_add' : 'favorite_remove';
    outside.tell(customerData, (service) => service.sendFavoriteLocationToMP(restaurant, isAdded));
    outside.tell(brandAnalytics, (brand) => brand.favoriteEvent(event, restaurant.name, 'location', 'location page'));
  };
}
