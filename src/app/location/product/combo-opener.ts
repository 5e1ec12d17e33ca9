import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { EventStateActions } from '../../../core/analytics/event-state/event-state.actions';
import { ProductClickedEvent } from '../../../core/analytics/event-state/event.models';
import { Product, ProductUpsell } from '../../../core/models/product.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';

const TRACE = 'user_initiated: Make it a combo on pdp';

/** For what offers a combo: how a guest who wants it gets to its page. Done when she is there, or can't get there. */
export function comboOpener(): (combo: ProductUpsell['product'], address: string) => Promise<void> {
  const router = inject(Router);
  const events = inject(EventStateActions);
  const traces = inject(PerformanceTraces);
  return async (combo, address) => {
    const list = combo.category.slug;
    events.productClicked(new ProductClickedEvent({ categoryProduct: new Product(combo), list }));
    events.context(list);
    traces.start(TRACE);
    await router.navigateByUrl(address).catch(() => false);
    traces.stop(TRACE);
  };
}
