import { Injectable, inject } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import { askGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { Restaurant } from '../models/restaurant.model';
import { LoyaltyStoreOffer } from '../models/reward';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { nowAt } from '../util/date';
import { keepCaret } from '../util/keep-caret';
import { uniqueBy } from '../util/unique-by';
import { LogOut } from './log-out.service';
import { NativeShellService } from './native-shell.service';

type Maybe<T> = T | null | undefined;

/** Rewards in the wallet have an expiration date, others have a price. */
interface ListedReward {
  getPrice?(): number;
  getExpirationDate?(): Maybe<string>;
}

/** The fields that identify a saved address. Many towns have an Oak Avenue. */
const ADDRESS = ['streetaddress', 'building', 'city', 'state', 'zipcode'] as const;

/** Small functions that several pages share. */
@Injectable({ providedIn: 'root' })
export class DashboardService {
  private readonly state = inject(AppStateSelectors).now;
  private readonly actions = inject(AppStateActions);
  private readonly router = inject(Router);
  private readonly nativeShell = inject(NativeShellService);
  private readonly logOut = inject(LogOut);
  private readonly text = texts();

  /** Signs the member out if they confirm it, then opens the page before the account, or the provider's site. */
  async handleOnLogout(): Promise<void> {
    if (!(await this.ask('Logout'))) return;
    if (!(await this.logOut.run())) await this.router.navigateByUrl(this.state().redirect || '/');
  }

  /** Asks the guest before a link opens another site. */
  async externalSite(event: Event, url?: string): Promise<void> {
    event.preventDefault();
    const address = url ?? (event.currentTarget as HTMLAnchorElement).href;
    if (await this.ask('open_external_site')) this.nativeShell.launchBrowser(address);
  }

  getGreeting(hour = nowAt().hour()): string {
    const time = hour < 12 ? 'morning' : hour < 20 ? 'afternoon' : 'evening';
    return this.text(`Common.Greeting.${time}`);
  }

  /** Returns "12/27" for a card that is valid until "2027-12". */
  formatExpiration(date: string): string {
    return `${date.slice(-2)}/${date.slice(2, 5).replace('-', '')}`;
  }

  reformatBday(event: Event, form: FormGroup): void {
    this.reformatDate(event, form, 'birthday');
  }

  /**
   * Sorts SessionM's rewards by price or expiration date. Sorts Punchh's only by price, and then leaves out those
   * without one.
   */
  sortRewards<T extends ListedReward>(rewards: T[], byPrice = false): T[] {
    const { punchh, sessionm } = CoreEnvironment;
    const price = (reward: T) => reward.getPrice?.() ?? 0;
    if (sessionm) return sorted(rewards, byPrice ? price : expiration);
    return punchh && byPrice ? sorted(rewards, price).filter(price) : rewards;
  }

  filterDuplicateAddresses(addresses: Maybe<UserDeliveryAddress[]>): UserDeliveryAddress[] {
    return uniqueBy(addresses ?? [], (address) => JSON.stringify(ADDRESS.map((field) => address[field])));
  }

  /** Whether the restaurant is one of the member's favourites. */
  setHeartForFavoriteLocation(restaurant: Maybe<Restaurant>, favorites: Maybe<Restaurant[]>): boolean {
    return !!this.favorite(restaurant, favorites);
  }

  /**
   * Adds the slashes while a date is typed; with `monthDay` only the first, and removes a year. Replaces separators that
   * the guest types. Bind it to `input`, because phones don't report the pressed key. They report deletions, after which
   * no slash may be added again until the guest leaves the field. So bind it to `change`, too, which also completes a
   * month of one digit.
   */
  reformatDate(event: Event, form: FormGroup, controlName: string, monthDay = false): void {
    const { key, inputType } = event as Partial<KeyboardEvent & InputEvent>;
    if (key === 'Backspace' || inputType?.startsWith('delete')) return;
    const field = event.target as HTMLInputElement;
    const typed = event.type === 'change' ? field.value.replace(/^\d(?=\D+\d)/, '0$&') : field.value;
    // A digit that no longer fits into the month moves to the day.
    const begun = typed.replace(/(\d)\D+/g, '$1/').replace(/^(\d\d)(\d*)\/?/, '$1/$2');
    const date = monthDay ? begun.slice(0, 5) : begun.replace(/^(\d\d\/\d\d)(\d*)\/?/, '$1/$2');
    if (date !== field.value) keepCaret(field, () => form.get(controlName)?.setValue(date));
  }

  private favorite(restaurant: Maybe<Restaurant>, favorites: Maybe<Restaurant[]>): Restaurant | undefined {
    if (!restaurant || !this.state().authentication) return undefined;
    return favorites?.find(({ id }) => id === restaurant.id);
  }

  private ask(question: 'Logout' | 'open_external_site'): Promise<boolean> {
    const text = (name: string) => this.text(`Alert_Action.${question}.${name}`);
    return askGuest(this.actions, {
      title: text('title'),
      text: text('description'),
      button: text('buttonLabel'),
      closeButton: text('closeButton'),
    });
  }

  // For other brands.

  checkRewardViewed(reward: Pick<LoyaltyStoreOffer, 'getPurchaseId'>): boolean {
    return !!(this.state().viewedRewards as Maybe<unknown[]>)?.includes(reward.getPurchaseId());
  }

  checkChallengeTabViewed(): boolean {
    return this.state().viewedChallengeTab;
  }

  /** Returns the member's points and, if they have any, the price of the next reward that they can't afford yet. */
  punchhPointBalanceInfo(rewards: LoyaltyStoreOffer[]): { userBalance: number | null; nextLevel: number | null } {
    const userBalance = this.state().loyaltyPoints?.currentPoints ?? null;
    const dearer = this.sortRewards(rewards, true).find((reward) => userBalance && reward.getPrice() > userBalance);
    return { userBalance, nextLevel: dearer?.getPrice() ?? null };
  }

  /** Whether the favourite can be changed in the app. Those of the loyalty program can't. */
  canEditFavoriteLocation(restaurant: Maybe<Restaurant>, favorites: Maybe<Restaurant[]>): boolean {
    return !this.favorite(restaurant, favorites)?.externalFavorite;
  }
}

/** Returns the time in milliseconds. Rewards without an expiration date come last. */
function expiration(reward: ListedReward): number {
  return Date.parse(reward.getExpirationDate?.() ?? '') || Number.MAX_SAFE_INTEGER;
}

/** Sorts a copy, because the list may belong to the state. */
function sorted<T>(list: T[], keyOf: (entry: T) => number): T[] {
  return [...list].sort((one, other) => keyOf(one) - keyOf(other));
}
