import { Directive, booleanAttribute, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { pictureAddress } from '../models/menu-metadata';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { ProductForm } from '../product/product-form';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductClickedEvent } from '../state/event.models';

/** Shared by all product cards: inputs, picture and the analytics of a tap. */
@Directive()
export abstract class ProductCardBase {
  readonly product = input<Product | null>();
  /** The parts of the route to the product's page. */
  readonly link = input<string[] | null>();
  readonly healthBadge = input<unknown>();
  readonly seasonal = input(false, { transform: booleanAttribute });
  /** Set if the parent component handles the tap. */
  readonly actionButtonLabel = input<string | null>();
  /** Prefix of image file names. */
  readonly imagePath = input<string | null>();
  readonly location = input<Restaurant | null>();
  /** Whether the card adds its product directly to the bag, if the product needs no choice. */
  readonly crosssell = input(false, { transform: booleanAttribute });
  /** Name of the card's list, for analytics. */
  readonly context = input('');
  readonly ariaLabel = input('');
  readonly listIndex = input<number | null>();

  /** Whether the product can be added without choosing options. */
  isAddable = false;
  productForm?: ProductForm;

  protected readonly router = inject(Router);
  private readonly events = inject(EventStateActions);

  readonly getProductImage = computed(() => pictureAddress(this.imagePath(), this.product()?.imagefilename));

  /** Reports the tap and calls `addToBag`, if `isCounted`. Returns whether the product was added. */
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

  /** By default, adds nothing. */
  async addToBag(): Promise<boolean> {
    return false;
  }
}
