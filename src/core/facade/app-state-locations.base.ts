import { Id } from '../api/olo-basket-client.base';
import { HandoffMode } from '../models/basket-mode';
import { Menu } from '../models/menu.model';
import { OptionGroup } from '../models/option-group.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType as Type } from '../state/app-state';
import { Dispatched } from '../state/dispatcher';
import { orderingFailure } from '../util/ordering-failure';
import { AppStateFrameBase } from './app-state-frame.base';
import { inTurn } from './in-turn.decorator';

interface SearchPoint {
  latitude: number;
  longitude: number;
}

/** A restaurant does not take the bag over as it is. Whether the food may go is for the guest to say. */
export class BagStaysError extends Error {
  constructor(readonly restaurant: Restaurant) {
    super("Your bag can't be moved to this restaurant.");
  }
}

type Found = Restaurant[] | undefined;

/** The part of `AppStateActions` for finding and choosing restaurants, their menus and options. */
export abstract class AppStateLocationsBase extends AppStateFrameBase {
  /** The place whose restaurants are in the store. */
  private searchAddress: SearchPoint | null = null;
  private searches = 0;

  abstract createBasket(location: Restaurant | Id): Promise<void>;
  abstract transferBasket(
    location: Restaurant | Id,
    mode?: HandoffMode | null,
    address?: object | null,
    options?: { keepsLines?: boolean },
  ): Promise<unknown>;

  /**
   * Looks a restaurant up, brings the basket there and chooses it. Completes with nothing when there is no such restaurant, and
   * fails with a `BagStaysError` rather than lose food.
   */
  async getLocation(idOrSlug: Id): Promise<Dispatched<Restaurant> | undefined> {
    const restaurant = await this.findLocation(idOrSlug);
    return restaurant && this.attachTo(restaurant, () => this.setLocation(restaurant));
  }

  /** Only looks a restaurant up. */
  findLocation(idOrSlug: Id): Promise<Restaurant | undefined> {
    return this.gorvelLocationService.location(idOrSlug);
  }

  /** Chooses a restaurant. When its menu can't be had, the earlier choice stays. */
  async setLocation(location: Restaurant | Id): Promise<Dispatched<Restaurant>> {
    const restaurant = await this.lookUp(location);
    return this.choose(restaurant, (await this.getMenu(restaurant)).payload);
  }

  /** By its name, as the pages that begin with an address ask: what they have just been told is not asked again. */
  async refreshLocation(): Promise<Dispatched<Restaurant> | undefined> {
    const { selectedLocation } = this.state;
    if (!selectedLocation) return undefined;
    const { slug, id } = selectedLocation;
    // A name of digits alone would be taken for the id of another restaurant.
    return this.getLocation(/\D/.test(slug ?? '') ? slug : id);
  }

  /** Leaves the basket and what is in it for an empty one elsewhere. It goes only when there is a new one. */
  @inTurn
  async startAnew(restaurant: Restaurant): Promise<void> {
    await this.createBasket(restaurant);
    this.eventStateActions.setRWGToken(null);
  }

  getMenu(restaurant: Restaurant): Promise<Dispatched<Menu>> {
    return this.load(Type.SET_MENU, () => this.menuOf(restaurant));
  }

  /** Reads the menu of the chosen restaurant. If the guest has chosen another one meanwhile, that one's menu stays. */
  async getMenuOfChosen(restaurant: Restaurant): Promise<void> {
    const menu = await this.recorded(() => this.menuOf(restaurant));
    if (this.state.selectedLocation?.id === restaurant.id) this.dispatch(Type.SET_MENU, menu);
  }

  /** The menu that shows before a restaurant is chosen, where the brand has one. */
  async getGlobalMenu(): Promise<Dispatched<Menu> | undefined> {
    const { globalMenuId: id } = CoreEnvironment;
    return id ? this.dispatch(Type.SET_GLOBAL_MENU, await this.oloOrderingService.menu({ id })) : undefined;
  }

  /** The options of a product; without `store` only for the caller. */
  async getModifiers(
    restaurant: Restaurant | null | undefined,
    product: Pick<Product, 'id'>,
    { store = true } = {},
  ): Promise<OptionGroup[]> {
    const groups = await this.recorded(() => this.oloOrderingService.modifier(restaurant, product));
    if (store) this.dispatch(Type.SET_PRODUCT, groups);
    return groups;
  }

  /** Asked again with the very same record, it shows what was found before. */
  async setSearchLocation(address?: SearchPoint | null): Promise<Dispatched<Found>> {
    if (!address) throw 'address undefined';
    if (address === this.searchAddress) return this.dispatch(Type.SEARCH_LOCATIONS, this.state.searchLocations ?? []);
    return this.search(() => this.gorvelLocationService.search(address.latitude, address.longitude), address);
  }

  getLocations(latitude: number, longitude: number, radius?: number, limit?: number): Promise<Dispatched<Found>> {
    return this.search(() => this.gorvelLocationService.search(latitude, longitude, radius, limit));
  }

  getAllLocations(): Promise<Dispatched<Found>> {
    return this.search(() => this.gorvelLocationService.locations());
  }

  getLocationsByAddress(text: string): Promise<Dispatched<Found>> {
    return this.search(() => this.gorvelLocationService.addressSearch(text));
  }

  clearLocations(): void {
    this.searches++;
    this.searchAddress = null;
    this.dispatch(Type.SEARCH_LOCATIONS, null);
  }

  /** Brings the basket to a restaurant, which is then chosen, both in one turn. */
  @inTurn
  protected async attachTo(
    restaurant: Restaurant,
    choose: () => Promise<Dispatched<Restaurant>>,
  ): Promise<Dispatched<Restaurant>> {
    const { basket } = this.state;
    if (!basket) await this.quietly(() => this.createBasket(restaurant));
    else if (basket.vendorid !== restaurant.id) await this.moveBasketTo(restaurant);
    return choose();
  }

  private async menuOf(restaurant: Restaurant): Promise<Menu> {
    const menu = await this.oloOrderingService.menu(restaurant);
    if (menu.restaurant) menu.restaurant.calendars ??= restaurant.calendars;
    return menu;
  }

  protected async lookUp(location: Restaurant | Id): Promise<Restaurant> {
    const restaurant = typeof location === 'object' ? location : await this.gorvelLocationService.location(location);
    if (!restaurant) throw new Error('This restaurant could not be found.');
    return restaurant;
  }

  protected choose(restaurant: Restaurant, menu: Menu): Dispatched<Restaurant> {
    // A copy: the record may be the store's own, and its watchers would not hear of the new menu.
    const chosen = restaurant.menu === menu ? restaurant : new Restaurant({ ...restaurant, menu });
    return this.dispatch(Type.SET_LOCATION, chosen);
  }

  /** Only an empty basket is given up for a new one: what is in it stays, or comes along. */
  private async moveBasketTo(restaurant: Restaurant): Promise<void> {
    const isFilled = () => !!this.state.basket?.isFilled();
    if (restaurant.supportsbaskettransfers) {
      // That its menu can't be had is no word about the bag.
      await this.recorded(() => this.menuOf(restaurant));
      try {
        await this.transferBasket(restaurant, null, null, { keepsLines: isFilled() });
        return;
      } catch (failure) {
        if (orderingFailure(failure).num === null) throw failure;
      }
    }
    if (isFilled()) throw new BagStaysError(restaurant);
    await this.startAnew(restaurant);
  }

  /** Stores what was found, unless a newer search has begun meanwhile. */
  private async search(find: () => Promise<Found>, address: SearchPoint | null = null): Promise<Dispatched<Found>> {
    const search = ++this.searches;
    this.searchAddress = address;
    try {
      const payload = await this.recorded(find);
      if (search === this.searches) this.dispatch(Type.SEARCH_LOCATIONS, payload);
      return { type: Type.SEARCH_LOCATIONS, payload };
    } catch (failure) {
      // A second try has to search again.
      if (search === this.searches) this.searchAddress = null;
      throw failure;
    }
  }
}
