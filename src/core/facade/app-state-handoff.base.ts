import { Id } from '../api/olo-basket-client.base';
import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { OrderCustomField, wantedTimeField } from '../models/custom-field.model';
import { DeliveryAddress } from '../models/delivery.model';
import { TimeWanted } from '../models/time-wanted.model';
import { AppStateActionType as Type } from '../state/app-state';
import { Dispatched } from '../state/dispatcher';
import { atOffset, dayjs, Dayjs } from '../util/date';
import { isRefusal } from '../util/ordering-failure';
import { AppStateBasketBase, WantedTime } from './app-state-basket.base';
import { queued } from './queued.decorator';
import { hasAddress, hasAnswer } from './made-changes';

type Address = Partial<DeliveryAddress>;

/** The part of `AppStateActions` for the hand-off, the address and the time of an order. */
export abstract class AppStateHandoffBase extends AppStateBasketBase {
  @queued
  async setDeliveryMode(mode: HandoffMode): Promise<void> {
    const hasMode = ({ deliverymode }: Basket) => deliverymode === mode;
    await this.change((basket) => (hasMode(basket) ? basket : this._setDeliveryMode(mode, basket)), hasMode);
  }

  // The next four operations also store the body of a failure, because its number may end the session.

  makePickup(): Promise<void> {
    return this.storeFailureOf(() => this.setDeliveryMode('pickup'));
  }

  makeCurbside(): Promise<void> {
    return this.storeFailureOf(() => this.setDeliveryMode('curbside'));
  }

  /** Delivery by the restaurant itself. */
  makeDelivery(address: Address): Promise<void> {
    return this.storeFailureOf(() => this.setDeliveryAddress(unsaved(address)));
  }

  /** Delivery by an outside service. */
  makeDispatch(address: Address): Promise<void> {
    return this.storeFailureOf(() => this.setDispatchAddress(unsaved(address)));
  }

  @queued
  async setDeliveryAddress(address: DeliveryAddress): Promise<void> {
    await this.change((basket) => this.oloOrderingService.deliveryAddress(basket, address), hasAddress(address));
  }

  @queued
  async setDispatchAddress(address: DeliveryAddress): Promise<void> {
    await this.change((basket) => this.oloOrderingService.dispatchAddress(basket, address), hasAddress(address));
  }

  /** Sends the address again, because it contains the instructions for the driver. */
  @queued
  async setDeliveryInstructions(address: DeliveryAddress): Promise<void> {
    const { basket } = this.state;
    if (basket?.isInHouseDelivery()) await this.setDeliveryAddress(address);
    else if (basket?.isDispatch()) await this.setDispatchAddress(address);
  }

  @queued
  async setAsap(): Promise<void> {
    await this.change(
      (basket) => this.oloOrderingService.asap(basket),
      (now) => now.inASAPMode(),
    );
  }

  /** `time` is in the restaurant's time zone. With `manualFire`, the order waits until the guest starts it. */
  @queued
  async setTimeWanted(time?: WantedTime, manualFire = false): Promise<void> {
    const wantedFor = (current: Basket) => toTimeWanted(time || current.getTimeWanted(), manualFire);
    const isSet = (current: Basket) =>
      manualFire
        ? current.inManualFireMode()
        : current.timewanted?.valueOf() === wantedFor(current).getDateObject(this.utcoffset(current)).valueOf();
    await this.change(
      (current) =>
        isSet(current) && !manualFire ? current : this.oloOrderingService.timeWanted(current, wantedFor(current)),
      isSet,
    );
    if (time) await this.tryTo('copy the wanted time', () => this.copyTime());
  }

  @queued
  async setCustomField(field: OrderCustomField, basketId: Id): Promise<void> {
    const send = () => this.oloOrderingService.updateCustomField(field, basketId);
    this.dispatch(Type.SET_BASKET, await this.changed(send, hasAnswer(field, field.value)));
  }

  @queued
  async deleteCustomField(field: OrderCustomField, basketId: Id): Promise<void> {
    const send = () => this.oloOrderingService.deleteCustomField(field, basketId);
    this.dispatch(Type.SET_BASKET, await this.changed(send, hasAnswer(field, null)));
  }

  protected async prepareBasket(): Promise<void> {
    await this.requireSeenBasket();
    // A basket that waits for the guest may have its time only in the field.
    if (!this.state.basket || this.state.basket.inManualFireMode()) return;
    try {
      await this.copyTime();
    } catch (failure) {
      // With an outdated time, the food would be prepared too late. But a refused field must not prevent all orders.
      if (!isRefusal(failure)) throw failure;
      this.loggerService.error('The field "timewanted" has the wrong time', failure);
    }
  }

  protected _setDeliveryMode(mode: HandoffMode, basket = this.requireBasket()): Promise<Basket> {
    return this.oloOrderingService.deliveryMode(basket, mode);
  }

  protected _setDeliveryAddress(address: Address, basket = this.requireBasket()): Promise<Basket> {
    return this.oloOrderingService.deliveryAddress(basket, unsaved(address));
  }

  protected _setDispatchAddress(address: Address, basket = this.requireBasket()): Promise<Basket> {
    return this.oloOrderingService.dispatchAddress(basket, unsaved(address));
  }

  /** Sets the hand-off on the platform, and returns the basket. Without a mode, returns it unchanged. */
  protected async withHandOff(basket: Basket, mode?: HandoffMode | null, address?: Address | null): Promise<Basket> {
    switch (mode) {
      case 'pickup':
      case 'curbside':
      case 'drivethru':
      case 'dinein':
        return this._setDeliveryMode(mode, basket);
      case 'delivery':
        return this._setDeliveryAddress(address ?? {}, basket);
      case 'dispatch':
        return this._setDispatchAddress(address ?? {}, basket);
      case null:
      case undefined:
        return basket;
    }
  }

  /** Sends a change of the stored basket, then stores the response. */
  protected change(
    request: (basket: Basket) => Promise<Basket> | Basket,
    isMade: (now: Basket) => boolean,
  ): Promise<Dispatched<Basket>> {
    return this.load(Type.SET_BASKET, () => this.changed(request, isMade));
  }

  /**
   * Copies the wanted time into the field "timewanted", because some restaurants read this field. Empties it if the
   * order is ASAP. Doesn't use `changed`, because the guest needn't know whether a lost request was successful.
   */
  private async copyTime(): Promise<void> {
    const basket = this.requireBasket();
    const field = wantedTimeField(basket.customfields);
    // In manual fire mode, the basket may have no wanted time. Then the order is for now.
    const wanted = basket.inManualFireMode() ? basket.getTimeWanted() : basket.timewanted;
    const time = wanted && atOffset(wanted, this.utcoffset(basket));
    const value = time?.format('YYYY-MM-DDTHH:mm:ss.SSSZ') ?? '';
    if (!field || (field.value ?? '') === value) return;
    const changed = new OrderCustomField({ ...field, value });
    this.dispatch(Type.SET_BASKET, await this.oloOrderingService.updateCustomField(changed, basket.id));
  }

  private utcoffset({ restaurant }: Basket): number | undefined {
    return (restaurant ?? this.state.selectedLocation)?.utcoffset;
  }
}

/** Returns the address for this order only, without saving it for the member. */
function unsaved(address: Address): DeliveryAddress {
  return new DeliveryAddress({ ...address, id: 0 });
}

function toTimeWanted(time: NonNullable<WantedTime>, ismanualfire: boolean): TimeWanted {
  if (time instanceof TimeWanted) return time;
  const clock: Dayjs = dayjs(time);
  return new TimeWanted({
    year: clock.year(),
    month: clock.month() + 1,
    day: clock.date(),
    hour: clock.hour(),
    minute: clock.minute(),
    ismanualfire,
  });
}
