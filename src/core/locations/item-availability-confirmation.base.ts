import { Directive, computed, input } from '@angular/core';
import { BasketProduct } from '../models/basket-product.model';
import { modalCloser } from '../shell/modal-closer';

/** Asks whether the lines that a restaurant can't serve may go. Closes with true or false, or without an answer. */
@Directive()
export abstract class ItemAvailabilityConfirmationBase {
  private readonly close = modalCloser();

  readonly invalids = input<BasketProduct[]>([]);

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
