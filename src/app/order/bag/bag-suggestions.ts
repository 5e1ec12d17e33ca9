import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { BagService } from '../../../core/bag/bag.service';
import { suggestedProducts } from '../../../core/bag/suggested-products';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { stayCheck } from '../../../core/shell/stay-check';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { ProductImpressionEvent } from '../../../core/state/event.models';
import { Environment } from '../../settings/environment';
import { DisruptiveUpsellService } from '../upsell/disruptive-upsell.service';
import type { CustomBagComponent } from './custom-bag.component';

const ADD_SUGGESTED = 'user_initiated: Add to bag on passive upsell in bag';

/** Suggests additional products, as cards in the bag and in a dialog. */
export class BagSuggestions {
  private readonly events = inject(EventStateActions);
  private readonly traces = inject(PerformanceTraces);
  private readonly upsell = inject(DisruptiveUpsellService);
  private readonly bagService = inject(BagService);
  private readonly router = inject(Router);
  private isEventTriggered = false;
  /** Whether the guest is still in the bag. A slow device may show the bag even after they have left. */
  private isInBag = () => true;

  constructor(private readonly page: CustomBagComponent) {}

  enter(): void {
    this.isEventTriggered = false;
    this.isInBag = stayCheck(this.router);
    this.handleDisruptiveUpsell();
  }

  /** Whether to suggest products: not while the bag shows or loads the member's rewards. */
  canSuggest(): boolean {
    const { rewards } = this.page;
    return !rewards.userAndStoreInLoyalty() || rewards.tabs()?.length === 0;
  }

  initializeCrossells(): void {
    const { basket, crosssells, suggestionCards } = this.page;
    const offered = basket()?.crosssell ?? [];
    void suggestionCards.show(suggestedProducts(offered, crosssells(), Environment.crossSellMaxProducts));
    const products = crosssells();
    if (!products.length || this.isEventTriggered || !this.canSuggest()) return;
    this.isEventTriggered = true;
    const list = ProductImpressionEvent.RECOMMENDED;
    this.events.productImpression(
      products.map((categoryProduct, position) => new ProductImpressionEvent({ categoryProduct, position, list })),
    );
  }

  /** Measures each step of adding a suggested product. */
  crosssellLoading(promise: Promise<unknown>): void {
    void this.traces.time(ADD_SUGGESTED, promise);
  }

  linkTo(product: Product, { slug }: Restaurant): string[] {
    const category = this.bagService.getMenuProduct(product)?.category_slug ?? product.category_slug;
    return ['/location', slug, 'menu', category!, product.slug];
  }

  /** Tries to open the dialog after a delay, unless the guest came here for a reward or has just added one. */
  handleDisruptiveUpsell(): void {
    const { rewards, visit } = this.page;
    if (rewards.showRewardsToast() || rewards.wasOpenedForReward()) return;
    visit.after(Environment.isMobileApp ? 5000 : 2000, () => this.showDisruptiveUpsell().catch(() => undefined));
  }

  async showDisruptiveUpsell(): Promise<void> {
    const [basket, location] = [this.page.basket(), this.page.selectedLocation()];
    if (!basket || !location || !this.canOpenDialog()) return;
    const { isInBag } = this;
    // Ends with this visit, because the next visit to the bag tries again.
    const canOpen = () => isInBag === this.isInBag && this.canOpenDialog();
    const { data } = await this.upsell.showModal(basket, location, canOpen);
    if (data && typeof data === 'object' && 'loadingPromise' in data) {
      this.page.initBusyLoader(data.loadingPromise as Promise<unknown>);
    }
  }

  /** Whether the guest is in the filled bag, and no checkout, change of a reward or reward toast is in progress. */
  private canOpenDialog(): boolean {
    const { basket, paused, rewards } = this.page;
    return this.isInBag() && !!basket()?.products.length && !paused.value && !rewards.isBusy();
  }
}
