import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Product, ProductUpsell } from '../../../core/models/product.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { ProductClickedEvent } from '../../../core/state/event.models';
import { Logger } from '../../../core/util/logger.service';

const TRACE = 'user_initiated: Make it a combo on pdp';
const logger = new Logger('comboOpener');

/** For what offers a combo: how a guest who wants it gets to its page. Tells whether that page could be opened. */
export function comboOpener(): (combo: ProductUpsell['product'], address: string) => Promise<boolean> {
  const router = inject(Router);
  const events = inject(EventStateActions);
  const traces = inject(PerformanceTraces);
  return async (combo, address) => {
    const list = combo.category.slug;
    events.productClicked(new ProductClickedEvent({ categoryProduct: new Product(combo), list }));
    events.context(list);
    try {
      await traces.time(TRACE, router.navigateByUrl(address));
      return true;
    } catch (failure) {
      logger.error('The combo could not be opened', failure);
      return false;
    }
  };
}
