import { WritableSignal, inject } from '@angular/core';
import { askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';

interface HeartTap {
  /** Whether the heart is filled. */
  heart: WritableSignal<boolean>;
  /** `true` adds the restaurant to the favourites, `false` removes it. */
  isAdded: boolean;
  /** Whether the member must confirm the removal. */
  asksToRemove?: boolean;
}

export const FAVORITE_REMOVAL = {
  title: 'Favorite Location',
  text: 'Are you sure you want to remove this favorite location?',
};

/**
 * Returns the handler for a tap on a restaurant's heart. It asks the member if necessary, then changes the heart at
 * once. If the request fails, it restores the heart and shows the reason. Resolves with whether the change was made.
 */
export function restaurantHeart(): (restaurant: Restaurant, tap: HeartTap) => Promise<boolean> {
  const actions = inject(AppStateActions);
  const text = texts();

  const isSure = (restaurant: Restaurant, isAdded: boolean) => {
    const onlyOne = {
      title: text('Location.favorite_location'),
      text: text('Alert_Action.update_fav_location_single_location', { location: restaurant.name }),
    };
    const [button, closeButton] = [text('Common.Labels.Confirm'), text('Common.Labels.Cancel')];
    return askGuest(actions, { ...(isAdded ? onlyOne : FAVORITE_REMOVAL), button, closeButton });
  };

  return async (restaurant, tap) => {
    const mustAsk = tap.isAdded ? CoreEnvironment.singleFavoriteOnly : tap.asksToRemove;
    if (mustAsk && !(await isSure(restaurant, tap.isAdded))) return false;
    const before = tap.heart();
    tap.heart.set(tap.isAdded);
    try {
      await (tap.isAdded ? actions.addFavoriteLocation(restaurant) : actions.deleteFavoriteLocation(restaurant));
      return true;
    } catch (failure) {
      tap.heart.set(before);
      void tellGuest(actions, { failure });
      return false;
    }
  };
}
