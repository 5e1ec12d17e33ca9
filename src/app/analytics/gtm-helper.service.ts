/*
 * Assembles the parameter blocks that the brand's event builder and payment report share. It keeps
 * no data of its own: each call reads the current URL, app state and flags. A basket or restaurant
 * passed by the caller takes precedence over the state, which matters for a placed order, as the
 * current basket may be a different one. The payment report is put together from the other blocks,
 * so a change to the basket or item block changes that report too.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Params } from '../../core/analytics/analytics-event-builder';
import {
  CURRENCY,
  ReportedItem,
  discountOf,
  itemRecord,
  itemsOf,
  sumOfLines,
  textOf,
  timeMode,
} from '../../core/analytics/ga4-blocks';
import { Basket } from '../../core/models/basket.model';
import { HandoffMode } from '../../core/models/basket-mode';
import { LastSessionOrder } from '../../core/models/last-session-order.model';
import { findProductByProperty } from '../../core/models/menu-lookups';
import { Order } from '../../core/models/order.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { AddMethod } from '../../core/state/add-method';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { ProductImpressionEvent } from '../../core/state/event.models';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { AddPaymentInfoEvent } from './add-payment-info-event.model';

/** Product lists outside the menu. */
const OWN_LISTS = [ProductImpressionEvent.RECOMMENDED, 'upsell', 'crosssell'];

/** The order types and hand-offs in the brand's reports, if they have any. */
const HANDOFFS: Record<HandoffMode, [type: string, handoff: string] | null> = {
  pickup: ['pickup', 'in_store'],
  curbside: ['pickup', 'curbside'],
  drivethru: ['pickup', 'drivethru'],
  dinein: null,
  delivery: null,
  dispatch: ['delivery', 'not_applicable'],
};

/** Builds the parts of the reports that only this brand has. */
@Injectable({ providedIn: 'root' })
export class GtmHelper {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;
  private readonly flags = inject(LocalAppStateSelectors).now;

  /** Returns how a product was added, for pages that don't report it. Uses the URL or the last tapped suggestion. */
  addMethodType(): AddMethod {
    const [path] = this.router.url.split('?');
    // Only pages below the menu count as product pages: `/menu/12?size=2` is cut to `/menu/12` and
    // gives `PDP`, while `/menu` itself goes on to the suggestion.
    if (path.includes('/menu') && !path.endsWith('/menu')) return AddMethod.PDP;
    const suggestion = this.flags().setOrderMethodType;
    // Other values of the flag, including `null`, count as a quick add.
    return suggestion === AddMethod.CROSS_SELL || suggestion === AddMethod.UPSELL ? suggestion : AddMethod.QUICK_ADD;
  }

  /** Returns the reported name of a category or list. `prefix` marks the lists of the menu. */
  removeBrackets(name?: unknown, { prefix = false } = {}): string {
    const plain = String(name ?? '').replace(/[()]/g, '');
    // `Sides (Hot)` becomes `Sides Hot`, or `Product List - Sides Hot` with `prefix`. An empty
    // name stays empty, and the lists outside the menu keep their plain name.
    return prefix && plain && !OWN_LISTS.includes(plain) ? `Product List - ${plain}` : plain;
  }

  /** `strip` removes brackets from category and list names. */
  buildItemsArray(items: ReportedItem[], basket?: Basket | Order | null, { strip = false } = {}): Params[] {
    const menu = basket?.restaurant?.menu;
    return items.map((item) => {
      const record = itemRecord(item, basket ?? this.state().basket);
      // The menu is searched only if the record has no `item_id` yet, so an id from `itemRecord`
      // is never replaced.
      record['item_id'] ??= textOf(findProductByProperty('id', item.basketProduct?.id, menu)?.chainproductid);
      for (const name of strip ? ['item_category', 'item_list_name'] : []) {
        // Runs without `prefix`, so a list name that was prefixed earlier doesn't get a second
        // prefix. Empty fields are left as they are.
        if (record[name]) record[name] = this.removeBrackets(record[name]);
      }
      return record;
    });
  }

  buildBasicBasketEvent(basket?: Basket | null, restaurant?: Restaurant | null): Params {
    const order = basket ?? this.state().basket;
    // The order of the fallbacks matters: the caller's restaurant, then the selected location, and
    // the basket's own restaurant last.
    const location = restaurant ?? this.state().selectedLocation ?? order?.restaurant;
    return {
      ...handoffOf(order, location),
      order_time: order && timeMode(order),
      store_name: location?.name,
      store_id: textOf(location?.extref),
      basket_id: order?.id,
    };
  }

  /** Returns the report of how the last order was paid. */
  paymentInfo({ lastSessionOrder, paymentType, location }: AddPaymentInfoEvent): Params {
    // The cast checks nothing at run time, so callers must pass a session order that has both a
    // basket and a response. The value is summed from the lines of the placed order, while the
    // items and the discount come from the basket.
    const { basket, orderResponse: order } = lastSessionOrder as Required<LastSessionOrder>;
    const { id, type, name } = discountOf(basket);
    return {
      ...this.buildBasicBasketEvent(basket, location),
      discount_type: type,
      discount_name: name,
      discount_id: id,
      ecommerce: {
        payment_type: paymentType,
        coupon: id,
        currency: CURRENCY,
        value: sumOfLines(order.products),
        items: this.buildItemsArray(itemsOf(basket), basket),
      },
    };
  }
}

function handoffOf(basket?: Basket | null, restaurant?: Restaurant | null): Params {
  // Without a basket, or for a mode whose entry is `null`, such as `dinein`, both fields are
  // `undefined`.
  const [order_type, handoff] = (basket && HANDOFFS[basket.deliverymode]) ?? [];
  // The lane replaces only the hand-off. A `drivethru` order keeps the order type `pickup` from
  // the table, whichever hand-off is reported.
  const hasLane = basket?.isDriveThru() && restaurant?.gorvel?.supportspickuplane === true;
  return { order_type_handoff: hasLane ? 'pickup_lane' : handoff, order_type };
}
