import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Product, ProductUpsell } from '../../../core/models/product.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { ProductClickedEvent } from '../../../core/state/event.models';

const TRACE = 'user_initiated: Make it a combo on pdp';

/** Creates the function that opens a combo's page. It returns whether the page could be opened. */
export function comboOpener(): (combo: ProductUpsell['product'], address: string) => Promise<boolean> {
  const router = inject(Router);
  const events = inject(EventStateActions);
  const traces = inject(PerformanceTraces);
  return (combo, address) => {
    const list = combo.category.slug;
    events.productClicked(new ProductClickedEvent({ categoryProduct: new Product(combo), list }));
    events.context(list);
    return traces.time(TRACE, router.navigateByUrl(address));
  };
}
