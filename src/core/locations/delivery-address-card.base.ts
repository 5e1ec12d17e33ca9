import { Directive, input, model, output } from '@angular/core';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';

/** A saved address that the guest can select and deliver to. */
@Directive()
export abstract class DeliveryAddressCardBase {
  readonly address = input.required<UserDeliveryAddress>();
  readonly active = model(false);
  /** The text of the button that confirms the address. Without a text, there is no button. */
  readonly selectButtonText = input<string | null>(null);

  /** The selected address, or `null`. */
  readonly activeAddressChange = output<UserDeliveryAddress | null>();
  readonly activeAddressConfirmed = output<UserDeliveryAddress>();

  toggleActive(): void {
    this.active.set(!this.active());
    this.activeAddressChange.emit(this.active() ? this.address() : null);
  }

  /** Confirms the address and selects the card, if it isn't selected yet. */
  useAddress(): void {
    this.activeAddressConfirmed.emit(this.address());
    if (!this.active()) this.toggleActive();
  }
}
