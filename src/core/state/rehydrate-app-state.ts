/*
 * Turns the plain records that JSON leaves behind into class instances again, so that their
 * methods work after a restart. `persistStateMetaReducer` runs this after each action, so fields
 * that already hold models are skipped, and a state with nothing to convert keeps its reference.
 * Converted fields are collected first and then put into one copy of `appState`; the other slices
 * are passed on as they are.
 */
import { OAuthToken } from '../models/auth-token.model';
import { Basket } from '../models/basket.model';
import { Calendar } from '../models/calendar.model';
import { Menu } from '../models/menu.model';
import { OloReward } from '../models/olo-reward.model';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { nowAt } from '../util/date';
import { AppState } from './app-state';
import type { RootState } from './root.reducers';

/** Converts a stored restaurant, menu, member, token and basket to models. Without any, returns the same state. */
export function rehydrateAppState(root: RootState): RootState {
  const { selectedLocation, selectedMenu, authentication, authenticationOauth, basket } = root.appState;
  const models: Partial<AppState> = {};
  if (selectedLocation && !(selectedLocation instanceof Restaurant)) {
    models.selectedLocation = restoredRestaurant(selectedLocation);
  }
  if (selectedMenu && !(selectedMenu instanceof Menu)) models.selectedMenu = new Menu(selectedMenu);
  if (authentication && !(authentication instanceof User)) models.authentication = new User(authentication);
  if (authenticationOauth && !(authenticationOauth instanceof OAuthToken)) {
    models.authenticationOauth = new OAuthToken(authenticationOauth);
  }
  // The unconverted `selectedLocation` is enough here, because only its `utcoffset` is read.
  if (basket && isStored(basket)) models.basket = restoredBasket(basket, selectedLocation);
  return Object.keys(models).length ? { ...root, appState: { ...root.appState, ...models } } : root;
}

function restoredRestaurant(stored: Restaurant): Restaurant {
  // Storage holds the calendars as a plain list. A record without them gets an empty one.
  const calendars = (stored.calendars ?? []).map((calendar) => new Calendar(calendar));
  return new Restaurant({ ...(stored as object), calendars });
}

/** Whether the basket is from storage, or has times or rewards from there. */
function isStored(basket: Basket): boolean {
  // The class alone proves little: `mergeStored` keeps the prototype of a `Basket` while it copies
  // stored text or plain rewards into it.
  const { timewanted, readytime, earliestreadytime, appliedrewards } = basket;
  const isText = (time: unknown) => typeof time === 'string';
  return (
    !(basket instanceof Basket) ||
    [timewanted, readytime, earliestreadytime].some(isText) ||
    !!appliedrewards?.some((reward) => !(reward instanceof OloReward))
  );
}

/** Adds what storage doesn't contain: a list for the lines, and the restaurant's time zone. */
function restoredBasket(stored: Basket, restaurant?: Restaurant | null): Basket {
  // The spread comes last, so stored lines would replace the empty list.
  const basket = new Basket({ products: [], ...(stored as object) });
  // Both offsets are in hours: -300 minutes give -5. With `??`, an offset of 0 still counts as the
  // restaurant's own.
  basket.showTimesAt(restaurant?.utcoffset ?? nowAt().utcOffset() / 60);
  return basket;
}
