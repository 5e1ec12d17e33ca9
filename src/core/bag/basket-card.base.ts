import { Directive, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Category } from '../models/category.model';
import { findProductByProperty } from '../models/menu-lookups';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { ProductService } from '../shell/product.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { RemovedFromBasketEvent } from '../state/event.models';
import { orderingFailure } from '../util/ordering-failure';
import { BagService } from './bag.service';

/** The lines of a basket: what the menu says of each, and how one is taken out. */
@Directive()
export abstract class BasketCardBase {
  readonly order = input<Basket | null>();
  readonly menu = input<Menu | null>();
  readonly location = input<Restaurant | null>();
  readonly quantitySelector = input<boolean | null>(null);
  /** Offers to edit and to remove lines. */
  readonly editable = input(false);
  readonly showImage = input(true);
  /** For brands whose list ends with a sum. */
  readonly total = input<number | null>(null);
  readonly showSummary = input(false);
  readonly showTotal = input(true);

  protected readonly actions = inject(AppStateActions);
  protected readonly events = inject(EventStateActions);
  private readonly products = inject(ProductService);
  private readonly translate = inject(TranslateService);
  private readonly bag = inject(BagService);

  /** Nothing when the product has left the menu. */
  getMenuProduct({ productId }: BasketProduct): Product | undefined {
    return findProductByProperty('id', productId, this.menu());
  }

  getMenuCategory({ productId }: BasketProduct): Category | undefined {
    return this.products.findProductCategoryById('id', productId, this.menu());
  }

  getProductImage(line: BasketProduct): string {
    const file = this.getMenuProduct(line)?.imagefilename;
    return file ? `${this.menu()?.imagepath ?? ''}${file}` : (CoreEnvironment.emptyProductImage ?? '');
  }

  /** Takes the line out if the guest is sure. */
  deleteProduct(line: BasketProduct): void {
    const text = (key: string) =>
      this.translate.instant(`Alert_Action.remove_product.${key}`, { productName: line.name }) as string;
    this.actions.openAlertModalWith(
      text('title'),
      text('description'),
      text('buttonLabel'),
      text('subtitle'),
      text('closeButton'),
      true,
      false,
      (confirmed) => confirmed === true && this.removeLine(line),
    );
  }

  protected async removeLine(line: BasketProduct): Promise<void> {
    const categoryProduct = this.getMenuProduct(line);
    try {
      await this.actions.deleteFromBasket(line);
      const event = { categoryProduct, basketProduct: line, cost: line.totalcost };
      this.events.removedFromBasket([new RemovedFromBasketEvent(event)]);
    } catch (failure) {
      this.tell(failure);
    }
  }

  /** Shows why a line stays as it was. */
  protected tell(failure: unknown): void {
    this.bag.showError(orderingFailure(failure).message);
  }
}
