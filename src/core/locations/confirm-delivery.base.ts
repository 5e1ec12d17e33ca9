import { Directive, input } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';
import { modalCloser } from '../shell/modal-closer';

/** Asks whether to start a delivery order with a minimum amount, or says that delivery to an address isn't possible. */
@Directive()
export abstract class ConfirmDeliveryBase {
  private readonly close = modalCloser();

  readonly isDeliveryError = input(false);
  /** The restaurant with the minimum amount. */
  readonly selectedLocation = input<Restaurant | null>(null);

  dismissModal(result?: boolean): Promise<void> {
    return this.close(result);
  }
}
