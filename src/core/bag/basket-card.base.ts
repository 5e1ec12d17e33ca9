/*
 * Gives a brand's basket list its inputs, menu lookups and removal of lines. The lookups join a
 * basket line with the `menu` input on each call, so they follow a menu that arrives later.
 * Removal runs from the guest's confirmation through the app state's delete action to an event for
 * tracking, and a failure on the way ends in the alert of `BagService`.
 */
import { Directive, inject, input } from '@angular/core';
import { askGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Category } from '../models/category.model';
import { menuProductOf } from '../models/menu-lookups';
import { pictureAddress } from '../models/menu-metadata';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { ProductService } from '../shell/product.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { RemovedFromBasketEvent } from '../state/event.models';
import { BagService } from './bag.service';

/** The lines of a basket, with their menu products and a way to remove them. */
@Directive()
export abstract class BasketCardBase {
  readonly order = input<Basket | null>();
  /**
   * Unset inputs are `undefined`, so the lookups below must also work before a menu is bound.
   */
  readonly menu = input<Menu | null>();
  readonly location = input<Restaurant | null>();
  readonly quantitySelector = input<boolean | null>(null);
  /** Whether lines can be edited and removed. */
  readonly editable = input(false);
  readonly showImage = input(true);
  /** For brands that show a total below the list. */
  readonly total = input<number | null>(null);
  readonly showSummary = input(false);
  readonly showTotal = input(true);

  protected readonly actions = inject(AppStateActions);
  protected readonly events = inject(EventStateActions);
  private readonly products = inject(ProductService);
  private readonly text = texts('Alert_Action.remove_product');
  protected readonly bag = inject(BagService);

  getMenuProduct(line: BasketProduct): Product | undefined {
    return menuProductOf(line, this.menu());
  }

  /**
   * Searches by the line's `productId`, whereas `getMenuProduct` passes the whole line to the
   * lookup.
   */
  getMenuCategory({ productId }: BasketProduct): Category | undefined {
    return this.products.findProductCategoryById('id', productId, this.menu());
  }

  getProductImage(line: BasketProduct): string {
    return pictureAddress(this.menu()?.imagepath, this.getMenuProduct(line)?.imagefilename);
  }

  /** Removes the line if the guest confirms it. */
  async deleteProduct(line: BasketProduct): Promise<void> {
    // Each text of the dialog gets the line's name as a parameter.
    const text = (key: string) => this.text(key, { productName: line.name });
    const isSure = await askGuest(this.actions, {
      title: text('title'),
      subTitle: text('subtitle'),
      text: text('description'),
      button: text('buttonLabel'),
      closeButton: text('closeButton'),
      ionAlert: false,
    });
    if (isSure) await this.removeLine(line);
  }

  /**
   * Removes the line without asking, so callers must get the guest's consent first, as
   * `deleteProduct` does. A failed deletion is shown here and not thrown again, so awaiting this
   * doesn't tell whether the line is gone.
   */
  protected async removeLine(line: BasketProduct): Promise<void> {
    // Looked up before the wait, so the event describes the product as the menu had it when
    // removal began.
    const categoryProduct = this.getMenuProduct(line);
    try {
      await this.actions.deleteFromBasket(line);
      // Reached only after the deletion has succeeded, so a line that stays in the basket isn't
      // reported as removed.
      this.reportRemoved(line, categoryProduct);
    } catch (failure) {
      this.bag.showFailure(failure);
    }
  }

  /**
   * `categoryProduct` stays `undefined` if the menu has no match; the line itself is still
   * reported.
   */
  protected reportRemoved(line: BasketProduct, categoryProduct?: Product): void {
    this.events.removedFromBasket([new RemovedFromBasketEvent({ categoryProduct, basketProduct: line })]);
  }
}
