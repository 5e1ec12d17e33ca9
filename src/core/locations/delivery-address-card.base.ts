import { Directive, input, model, output } from '@angular/core';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';

/** One address that the guest has used before, to mark and to deliver to. */
@Directive()
export abstract class DeliveryAddressCardBase {
  readonly address = input.required<UserDeliveryAddress>();
  readonly active = model(false);
  /** Without it the card has no button. */
  readonly selectButtonText = input<string | null>(null);

  /** The address that is marked now, or null. */
  readonly activeAddressChange = output<UserDeliveryAddress | null>();
  readonly activeAddressConfirmed = output<UserDeliveryAddress>();

  toggleActive(): void {
    this.active.set(!this.active());
    this.activeAddressChange.emit(this.active() ? this.address() : null);
  }

  /** Whoever delivers to an address means it: the card is marked, and stays so. */
  useAddress(): void {
    this.activeAddressConfirmed.emit(this.address());
    if (!this.active()) this.toggleActive();
  }
}
