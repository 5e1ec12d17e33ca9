import { OAuthToken } from '../models/auth-token.model';
import { Basket } from '../models/basket.model';
import { Calendar } from '../models/calendar.model';
import { Menu } from '../models/menu.model';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { dayjs } from '../util/date';
import { AppState } from './app-state';
import { RootState } from './root.reducers';

/** Turns the plain records that storage gives back into models again, in place. */
export function rehydrateAppState(root: RootState): RootState {
  const state = root.appState;
  const { selectedLocation, selectedMenu, authentication, authenticationOauth } = state;
  if (selectedLocation && !(selectedLocation instanceof Restaurant)) {
    state.selectedLocation = restoredRestaurant(selectedLocation);
  }
  if (selectedMenu && !(selectedMenu instanceof Menu)) state.selectedMenu = new Menu(selectedMenu);
  if (authentication && !(authentication instanceof User)) state.authentication = new User(authentication);
  if (authenticationOauth && !(authenticationOauth instanceof OAuthToken)) {
    state.authenticationOauth = new OAuthToken(authenticationOauth);
  }
  restoreBasket(state);
  return root;
}

function restoredRestaurant(stored: Restaurant): Restaurant {
  const calendars = (stored.calendars ?? []).map((calendar) => new Calendar(calendar));
  return new Restaurant({ ...(stored as object), calendars });
}

/** The basket's lines are not stored, and its times only as UTC texts: they belong on the restaurant's clock. */
function restoreBasket(state: AppState): void {
  const { basket } = state;
  if (!basket) return;
  const isModel = basket instanceof Basket;
  if (isModel && ![basket.timewanted, basket.readytime, basket.earliestreadytime].some(isText)) return;
  const restored = isModel ? basket : new Basket({ products: [], ...(basket as object) });
  restored.showTimesAt(state.selectedLocation?.utcoffset ?? dayjs().utcOffset() / 60);
  state.basket = restored;
}

function isText(value: unknown): boolean {
  return typeof value === 'string';
}
