import { WritableSignal, inject } from '@angular/core';
import { askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';

interface HeartTap {
  /** How the heart shows. */
  heart: WritableSignal<boolean>;
  /** The restaurant becomes a favourite; else it is one no more. */
  isAdded: boolean;
  /** Giving it up has to be confirmed. */
  asksToRemove?: boolean;
}

export const FAVORITE_REMOVAL = {
  title: 'Favorite Location',
  text: 'Are you sure you want to remove this favorite location?',
};

/**
 * What a tap on the heart of a restaurant does, wherever it stands: asks when it has to, turns the heart at once, and back when
 * the platform refuses, which the member is told. Completes with whether the change was made.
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
