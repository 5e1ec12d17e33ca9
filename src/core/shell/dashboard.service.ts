import { Injectable, inject } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Restaurant } from '../models/restaurant.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { uniqueBy } from '../util/unique-by';

type Maybe<T> = T | null | undefined;

/** Small answers about the member's own things. */
@Injectable({ providedIn: 'root' })
export class DashboardService {
  private readonly state = inject(AppStateSelectors).now;

  /** Each address once, the first of every street address and building. */
  filterDuplicateAddresses(addresses: Maybe<UserDeliveryAddress[]>): UserDeliveryAddress[] {
    return uniqueBy(addresses ?? [], ({ streetaddress, building }) => JSON.stringify([streetaddress, building]));
  }

  /** Whether the restaurant is one of the member's favourites. */
  setHeartForFavoriteLocation(restaurant: Maybe<Restaurant>, favorites: Maybe<Restaurant[]>): boolean {
    return !!this.favorite(restaurant, favorites);
  }

  /** A favourite chosen in the loyalty program can only be changed there. */
  canEditFavoriteLocation(restaurant: Maybe<Restaurant>, favorites: Maybe<Restaurant[]>): boolean {
    return !this.favorite(restaurant, favorites)?.externalFavorite;
  }

  /**
   * Writes the slashes of a date while it is typed, with `monthDay` only the first. Bind it to `input`: phones don't tell which
   * key was pressed, but whether something was deleted, and then no slash may come back.
   */
  reformatDate(event: Event, form: FormGroup, controlName: string, monthDay = false): void {
    const { key, inputType } = event as Partial<KeyboardEvent & InputEvent>;
    if (key === 'Backspace' || inputType?.startsWith('delete')) return;
    const { value: typed } = event.target as HTMLInputElement;
    const begun = typed.replace(/^(\d\d)(?!\D)/, '$1/');
    const date = monthDay ? begun : begun.replace(/^(\d\d\D\d\d)(?!\D)/, '$1/');
    if (date !== typed) form.get(controlName)?.setValue(date);
  }

  private favorite(restaurant: Maybe<Restaurant>, favorites: Maybe<Restaurant[]>): Restaurant | undefined {
    if (!restaurant || !this.state().authentication) return undefined;
    return favorites?.find(({ id }) => id === restaurant.id);
  }
}
