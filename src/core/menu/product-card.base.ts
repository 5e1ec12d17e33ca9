import { Directive, booleanAttribute, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { pictureAddress } from '../models/menu-metadata';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { ProductForm } from '../product/product-form';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductClickedEvent } from '../state/event.models';

/** What the cards of a product share: their inputs, the picture, and the report of a tap. */
@Directive()
export abstract class ProductCardBase {
  readonly product = input<Product | null>();
  /** The parts of the route to the product's page. */
  readonly link = input<string[] | null>();
  readonly healthBadge = input<unknown>();
  readonly seasonal = input(false, { transform: booleanAttribute });
  /** Set by a host that handles the tap itself. */
  readonly actionButtonLabel = input<string | null>();
  /** What every file name of a picture begins with. */
  readonly imagePath = input<string | null>();
  readonly location = input<Restaurant | null>();
  /** Lets the card put its product straight into the bag. */
  readonly crosssell = input(false, { transform: booleanAttribute });
  /** The list in which the card stands, for the reports. */
  readonly context = input('');
  readonly ariaLabel = input('');
  readonly listIndex = input<number | null>();

  /** Whether the product can be had without a choice. */
  isAddable = false;
  productForm?: ProductForm;

  protected readonly router = inject(Router);
  private readonly events = inject(EventStateActions);

  readonly getProductImage = computed(() => pictureAddress(this.imagePath(), this.product()?.imagefilename));

  /** Reports the tap and lets the card add its product. Tells whether it did. */
  async productClick(isCounted: boolean): Promise<boolean> {
    const categoryProduct = this.product();
    if (!isCounted || !categoryProduct) return false;
    const list = this.context();
    this.events.productClicked(
      new ProductClickedEvent({ categoryProduct, list, position: this.listIndex() ?? undefined }),
    );
    this.events.context(list);
    return this.addToBag();
  }

  /** A plain card adds nothing. */
  async addToBag(): Promise<boolean> {
    return false;
  }
}
