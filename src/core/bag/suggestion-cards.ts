import { inject, signal } from '@angular/core';
import { Product } from '../models/product.model';
import { GuestPause } from '../shell/guest-pause.service';

/** How long the guest must not have used the app before cards change. */
const CARDS_STAY_MS = 2000;

/**
 * Decides when a page changes the cards of its suggested products. Each card keeps its place while its product is
 * suggested. Otherwise a second tap on "Order" would buy the next product, which has moved under the finger.
 */
export class SuggestionCards {
  private readonly shown = signal<Product[]>([]);
  readonly products = this.shown.asReadonly();

  private readonly guestPause = inject(GuestPause);
  /** The products of the last call of `show`. */
  private wanted: Product[] = [];

  /** Shows the products. If there are cards already, waits until the guest pauses. A later call replaces this one. */
  async show(products: Product[]): Promise<void> {
    this.wanted = products;
    if (products === this.shown()) return;
    if (this.shown().length) await this.guestPause.begins(CARDS_STAY_MS);
    if (products === this.wanted) this.shown.update((shown) => inSamePlaces(products, shown));
  }

  /** Removes all cards at once. Call this when the guest leaves the page. */
  clear(): void {
    this.wanted = [];
    this.shown.set(this.wanted);
  }
}

/** Returns the products in the order of the cards. New products replace those that are no longer suggested. */
function inSamePlaces(products: Product[], shown: Product[]): Product[] {
  const added = products.filter(({ id }) => !shown.some((card) => card.id === id));
  const cards = shown.map((card) => products.find(({ id }) => id === card.id) ?? added.shift());
  return [...cards, ...added].filter((product) => !!product);
}
