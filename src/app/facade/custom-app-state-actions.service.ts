import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/api/olo-basket-client.base';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { bodyOf } from '../../core/facade/app-state-frame.base';
import { queued } from '../../core/facade/queued.decorator';
import { hasAddress } from '../../core/facade/made-changes';
import { HandoffMode } from '../../core/models/basket-mode';
import { Basket } from '../../core/models/basket.model';
import { DeliveryAddress } from '../../core/models/delivery.model';
import { Menu } from '../../core/models/menu.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { AppStateActionType as Type, ErrorRecord } from '../../core/state/app-state';
import { Dispatched } from '../../core/state/dispatcher';
import { RefusalNumber, orderingFailure } from '../../core/util/ordering-failure';
import { CustomOloOrderingService } from '../api/custom-olo-ordering.service';
import { ErrorWordingService } from './error-wording.service';

const NOT_OWN = "User doesn't own basket";
const NO_FAVORITE = 'Unable to favorite this order at this time, please try to favorite your next order.';

/** The brand's facade. It can reload the menu, and a sign-out also removes the basket. */
@Injectable({ providedIn: 'root' })
export class CustomAppStateActions extends AppStateActions {
  protected override readonly oloOrderingService = inject(CustomOloOrderingService);
  protected override readonly brandModes: HandoffMode[] = ['dinein'];
  private readonly wording = inject(ErrorWordingService);

  /** Like `getLocation`, but `refresh` ignores the stored menu. Rejects if the restaurant doesn't exist. */
  async localGetLocation(idOrSlug: Id, { refresh = false } = {}): Promise<Dispatched<Restaurant>> {
    const restaurant = await this.lookUp(idOrSlug);
    return this.moveBasketAndSelect(restaurant, () => this.localSetLocation(restaurant, refresh));
  }

  async localSetLocation(location: Restaurant | Id, refresh = false): Promise<Dispatched<Restaurant>> {
    const restaurant = await this.lookUp(location);
    return this.choose(restaurant, (await this.localGetMenu(restaurant, refresh)).payload);
  }

  async localGetMenu(restaurant: Restaurant, refresh = false): Promise<Dispatched<Menu>> {
    try {
      return this.dispatch(Type.SET_MENU, await this.oloOrderingService.localMenu(restaurant, { refresh }));
    } catch (failure) {
      return this.failAs(bodyOf(failure));
    }
  }

  @queued
  override async setDispatchAddress(address: DeliveryAddress): Promise<void> {
    try {
      const send = (basket: Basket) => this.oloOrderingService.dispatchAddress(basket, address);
      this.dispatch(Type.SET_BASKET, await this.changed(send, hasAddress(address)));
    } catch (failure) {
      this.failAs(bodyOf(failure));
    }
  }

  override async updateUser(profile: object): Promise<void> {
    await this.session.ifSameSession(
      async () => {
        const answer = await this.gorvelSSOProvider.updateUser(profile, this.state.authentication);
        const loyaltyProfile = await this.loadLoyaltyProfile(this.loyaltyMember(profile));
        const user = await this.syncOrderingUser(answer, async () => loyaltyProfile).catch((failure) =>
          this.failAs(failure),
        );
        user.loyaltyProfile ??= loyaltyProfile;
        return user;
      },
      (user) => this.storeUpdatedUser(user),
    );
  }

  /** Removes the member's data and the basket, which the same member's next sign-in restores. */
  override forgetMember(): void {
    this.session.end({ withBasket: true });
  }

  /** Stores a failure. Signs out if the session has ended, but not if the basket only belongs to another member. */
  errors(failure: unknown): void {
    const { num, message } = orderingFailure(failure);
    const isNotOwn = message === NOT_OWN;
    // A guest has no session. The sign-out would only remove the bag.
    const hasEnded = num === RefusalNumber.SessionEnded && !isNotOwn && !!this.state.authentication;
    if (hasEnded) this.inBackground('sign out', (facade) => facade.clearAuthentication());
    const record = failure as ErrorRecord;
    this.dispatch(Type.SET_ERRORS, isNotOwn ? { ...record, error: { num, message: NO_FAVORITE } } : record);
  }

  protected override wordFailure(failure: unknown): string {
    const { num, message } = orderingFailure(failure);
    return this.wording.getErrorMessage(num, message);
  }

  /** Removes the basket again, because a pending change may have stored it. */
  @queued
  protected override async removeMembersBasket(): Promise<void> {
    this.clearBasket();
  }

  private failAs(failure: unknown): never {
    this.errors(failure);
    throw failure;
  }
}
