/*
 * Adapts the shared GA4 builder to the brand: some events are reshaped, some are dropped by
 * returning `undefined`, and the others keep the inherited format. Two memories prevent repeated
 * reports. The last reported URL lives in the builder and is cleared by a navigation to another
 * URL, while the sign-in mark lives in the local app state and is cleared when the member is gone.
 * Item records, list names and the fallback for the add method come from the helper.
 */
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import type { BuiltEvent, Params } from '../../core/analytics/analytics-event-builder';
import { ReportedItem, discountOf } from '../../core/analytics/ga4-blocks';
import { EventTarget, GA4v2EventBuilder } from '../../core/analytics/ga4v2-event.builder';
import { reportedMember } from '../../core/analytics/reported-member';
import { Basket } from '../../core/models/basket.model';
import { Order } from '../../core/models/order.model';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import {
  AccountLoginEvent,
  AddedToBasketEvent,
  PageViewedEvent,
  ProductImpressionEvent,
} from '../../core/state/event.models';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { GtmHelper } from './gtm-helper.service';

/** Builds events in the brand's format. */
export class CustomGa4EventBuilder extends GA4v2EventBuilder {
  readonly helper = inject(GtmHelper);
  private readonly router = inject(Router);
  private readonly flags = inject(LocalAppStateSelectors).now;
  private readonly flagActions = inject(LocalAppStateActions);
  /** The URL of the open page after its first report, because a page may report itself several times. */
  private reportedUrl?: string;

  /**
   * Needs an injection context, because `inject` and `takeUntilDestroyed` without arguments look
   * up their dependencies there. `CustomAnalyticsService` creates the builder inside
   * `runInInjectionContext` for this reason.
   */
  constructor(target?: EventTarget) {
    super(target);
    const pages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    pages.pipe(takeUntilDestroyed()).subscribe(({ urlAfterRedirects: url }) => {
      // A navigation that ends on the same URL keeps the memory, so the page stays reported. Going
      // from `/menu` to `/order` and back clears it, and `/menu` is reported again.
      if (url !== this.reportedUrl) this.reportedUrl = undefined;
    });
    // After any kind of sign-out, the next sign-in is reported again.
    const guests = inject(AppStateSelectors).authentication.pipe(filter((user) => !user));
    guests.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.flags().signingInWithSSO) this.flagActions.setSigningInWithSSO(false);
    });
  }

  override pageViewed(event: PageViewedEvent): BuiltEvent | undefined {
    if (event.url === this.reportedUrl) return undefined;
    this.reportedUrl = event.url;
    return super.pageViewed(event);
  }

  override addedToBasket(events: AddedToBasketEvent[]): BuiltEvent | undefined {
    // Build the event before the reset below. `addMethodOf` can read the tapped suggestion through
    // the helper, and after the reset an upsell would count as a quick add.
    const event = super.addedToBasket(events);
    // A tapped suggestion counts only for the next product, not for the following ones.
    if (this.flags().setOrderMethodType) this.flagActions.setOrderMethodType(null);
    return event;
  }

  override productImpressions(events: ProductImpressionEvent[]): BuiltEvent | undefined {
    // `list` falls back to `item_list_name` only if it is `undefined`.
    const items = events.map(({ categoryProduct, position, item_list_name, list = item_list_name }) => ({
      categoryProduct,
      position,
      list: this.helper.removeBrackets(list, { prefix: true }),
    }));
    // The first product names the list for the whole event. Without products, the name is
    // `undefined`.
    return this.shopEvent('view_item_list', { item_list_name: items[0]?.list }, { items });
  }

  /** Reports each sign-in once, even if several pages report it. Sign-ups are reported separately. */
  override accountLogin({ type }: AccountLoginEvent): BuiltEvent | undefined {
    const { authentication: user } = this.state();
    // Despite its name, the flag marks every reported sign-in, not only those through SSO. It is
    // set just before the event is built, so a second page's report ends here.
    if (!user || this.router.url.includes('signup') || this.flags().signingInWithSSO) return undefined;
    this.flagActions.setSigningInWithSSO(true);
    return this.format({ name: 'login', params: { method: type, user_id: reportedMember(user) } });
  }

  override menuViewed(): undefined {
    return undefined;
  }

  override discountAdded(): BuiltEvent | undefined {
    const { basket } = this.state();
    // The default applies only if the discount has no type, so a basket without a discount type is
    // reported as `none`.
    const { type = 'none', name, id } = discountOf(basket);
    const params = { discount_type: type, discount_name: name, discount_amount: basket?.discount, discount_id: id };
    return this.format({ name: 'discount_add', params });
  }

  override buildItemsArray(items: ReportedItem[], basket?: Basket | Order | null): Params[] {
    return this.helper.buildItemsArray(items, basket, { strip: true });
  }

  protected override addMethodOf([first]: AddedToBasketEvent[]): string | undefined {
    // The method given by the page wins, and the first product decides for all products of the
    // event.
    return first?.addMethod ?? this.helper.addMethodType();
  }

  protected override discountFields(basket?: Basket | null): Params {
    return { ...super.discountFields(basket), discount_name: discountOf(basket).name };
  }
}
