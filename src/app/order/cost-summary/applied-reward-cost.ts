import { Signal, computed, inject } from '@angular/core';
import { Basket } from '../../../core/models/basket.model';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';

/** The points that the applied reward costs, such as "-150". Empty if unknown, and for offers, which expire. */
export function appliedRewardCost(basket: Signal<Basket | null | undefined>): Signal<string> {
  const state = inject(AppStateSelectors).now;
  return computed(() => {
    const reward = basket()?.appliedrewards?.[0];
    if (!reward || reward.getExpirationDate()) return '';
    const onSale = state().purchasableRewards?.find((entry) => entry.getPurchaseId() === reward.getReference());
    return onSale ? `-${onSale.getPrice()}` : '';
  });
}
