import { Directive, input } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';
import { modalCloser } from '../shell/modal-closer';

/** Asks whether a delivery order may begin with the least amount in mind, or tells that nobody delivers to an address. */
@Directive()
export abstract class ConfirmDeliveryBase {
  private readonly close = modalCloser();

  readonly isDeliveryError = input(false);
  /** The restaurant whose least amount for a delivery is in question. */
  readonly selectedLocation = input<Restaurant | null>(null);

  dismissModal(result?: boolean): Promise<void> {
    return this.close(result);
  }
}
