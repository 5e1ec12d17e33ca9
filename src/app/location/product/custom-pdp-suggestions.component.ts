/*
 * Requests products that suit the opened one and the current basket, and shows them as cards. The
 * basket drives it all: each new one starts a request, the answer goes through `show` into
 * `cards`, and `crosssells` then feeds the impression report. Without a basket nothing is
 * requested, and cards that are already there stay.
 */
import { Component, effect, inject, input, output, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, switchMap } from 'rxjs';
import { suggestedProducts } from '../../../core/bag/suggested-products';
import { SuggestionCards } from '../../../core/bag/suggestion-cards';
import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { ProductImpressionEvent } from '../../../core/state/event.models';
import { Environment } from '../../settings/environment';
import { CustomDefaultProductCardComponent } from '../../shared/custom-default-product-card.component';
import { ComboService } from './combo.service';

const TRACE = 'user_initiated: Add to bag on passive upsell in pdp';

/**
 * Products that go with the opened one, with buttons to add them. Loads them again after each change of the basket.
 */
@Component({
  selector: 'app-custom-pdp-suggestions',
  host: { '[class.waiting]': 'basket() && !isLoaded()' },
  templateUrl: './custom-pdp-suggestions.component.html',
  styleUrl: './custom-pdp-suggestions.component.css',
  imports: [CustomDefaultProductCardComponent, SlidesComponent, TranslatePipe],
})
export class CustomPdpSuggestionsComponent {
  readonly product = input.required<Product>();
  readonly basket = input<Basket | null>();
  readonly location = input.required<Restaurant>();
  readonly menu = input.required<Menu>();

  /** A promise while a tap on a card is handled; `false` when the card is removed. */
  readonly productBusy = output<Promise<unknown> | false>();

  protected readonly list = ProductImpressionEvent.RECOMMENDED;
  /**
   * Set by the first answer, even one without products, and never reset. So the host has the class
   * `waiting` only until then, and later baskets replace the cards without it.
   */
  protected readonly isLoaded = signal(false);
  private readonly cards = new SuggestionCards();
  protected readonly crosssells = this.cards.products;
  private readonly traces = inject(PerformanceTraces);

  /**
   * Wired up here because `inject`, `toObservable`, `takeUntilDestroyed` and `effect` need an
   * injection context. The required inputs have no value yet, but they are read only in callbacks
   * that run later.
   */
  constructor() {
    const combos = inject(ComboService);
    const events = inject(EventStateActions);
    // `switchMap` drops the answer for an older basket, so a slow response can't replace the
    // suggestions for a newer one.
    toObservable(this.basket)
      .pipe(
        switchMap((basket) => (basket ? combos.getPDPCrossSells(this.product().slug, basket.id) : EMPTY)),
        takeUntilDestroyed(),
      )
      .subscribe((products) => {
        this.isLoaded.set(true);
        // After a failure, keep the last suggestions.
        if (products) this.show(products.filter(({ id }) => id !== this.product().id));
      });
    // Reports the first list that isn't empty and then destroys itself, so later lists aren't
    // reported again. Effects don't run during the constructor, so `seen` is assigned by the time
    // it is used.
    const seen = effect(() => {
      const products = this.crosssells();
      if (!products.length) return;
      // Untracked, so signals that are read while reporting don't become dependencies of this
      // effect.
      untracked(() => events.productImpression(products.map(impression)));
      seen.destroy();
    });
  }

  /**
   * Expects a product with a category slug, which the model leaves optional.
   */
  protected linkTo({ category_slug, slug }: Product): string[] {
    return ['/location', this.location().slug, 'menu', category_slug!, slug];
  }

  protected timeAdd(adding: Promise<unknown>): void {
    void this.traces.time(TRACE, adding);
  }

  private show(products: Product[]): void {
    void this.cards.show(suggestedProducts(products, [], Environment.crossSellMaxProducts));
  }
}

/**
 * The position is the index that `map` passes, so the first card has 0.
 */
const impression = (categoryProduct: Product, position: number) =>
  new ProductImpressionEvent({ categoryProduct, position, list: ProductImpressionEvent.RECOMMENDED });
