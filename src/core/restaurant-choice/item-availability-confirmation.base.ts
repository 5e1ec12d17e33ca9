import { Directive, computed, input } from '@angular/core';
import { BasketProduct } from '../models/basket-product.model';
import { Restaurant } from '../models/restaurant.model';
import { modalCloser } from '../shell/modal-closer';

/** Asks whether to continue if the order would change. Closes with the guest's decision, if any. */
@Directive()
export abstract class ItemAvailabilityConfirmationBase {
  private readonly close = modalCloser();

  readonly invalids = input<BasketProduct[]>([]);
  readonly restaurant = input<Restaurant | null>(null);
  /** Changes of the order besides `invalids`, each as a sentence. */
  readonly changes = input<string[]>([]);

  /** The names of `invalids`, without an asterisk. */
  readonly unavailablesToDisplay = computed(() =>
    this.invalids().map(({ categoryProduct, name }) => (categoryProduct?.name ?? name).replace('*', '')),
  );

  submitDecision(remove: boolean): Promise<void> {
    return this.dismissModal(remove);
  }

  dismissModal(answer?: boolean): Promise<void> {
    return this.close(answer);
  }
}
