import { Directive, computed, input } from '@angular/core';
import { BasketProduct } from '../models/basket-product.model';
import { Restaurant } from '../models/restaurant.model';
import { modalCloser } from '../shell/modal-closer';

/** Asks whether the order may go to a restaurant that can't serve all of it. Closes with true or false, or without an answer. */
@Directive()
export abstract class ItemAvailabilityConfirmationBase {
  private readonly close = modalCloser();

  readonly invalids = input<BasketProduct[]>([]);
  readonly restaurant = input<Restaurant | null>(null);
  /** What else would be different there, each in a sentence. */
  readonly changes = input<string[]>([]);

  /** A star in a name points to a footnote of the menu. */
  readonly unavailablesToDisplay = computed(() =>
    this.invalids().map(({ categoryProduct, name }) => (categoryProduct?.name ?? name ?? '').replace('*', '')),
  );

  submitDecision(remove: boolean): Promise<void> {
    return this.dismissModal(remove);
  }

  dismissModal(answer?: boolean): Promise<void> {
    return this.close(answer);
  }
}
