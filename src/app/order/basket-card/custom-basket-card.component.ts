/*
 * Shows the lines of a basket and lets the guest change, save or remove them. A new quantity first
 * goes into `pendingQuantities`, which overrides the basket's quantity in `cards`, and is then
 * sent. When the last step of a line is answered, its entry is dropped and the card shows the
 * quantity of `order` again. Reports are based on the basket that the platform returns, not on the
 * taps. Saving and removing cover the page at once through `whileBusy`, whereas quantity changes
 * cover it only if they are slow.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectorRef, Component, computed, inject, input, output, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { Subject, debounceTime } from 'rxjs';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { BasketCardBase } from '../../../core/bag/basket-card.base';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Product } from '../../../core/models/product.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { MParticleProductActionType } from '../../../core/native/mparticle';
import { QuantityChange } from '../../../core/product/quantity-selector.base';
import { AddMethod } from '../../../core/state/add-method';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { AddedToBasketEvent } from '../../../core/state/event.models';
import { PricePipe } from '../../../core/util/price.pipe';
import { Deferred } from '../../../core/util/util.service';
import { productData, restaurantEntry } from '../../analytics/mparticle-records';
import { MParticleService } from '../../analytics/mparticle.service';
import { CustomQuantitySelectorComponent } from '../../shared/custom-quantity-selector.component';
import { FoodTileComponent } from '../../shared/food-tile.component';
import { HeartComponent } from '../../shared/heart.component';
import { KeepFocusDirective } from '../../shared/keep-focus.directive';
import { LocalUtilService } from '../../shared/local-util.service';
import { SavedProductService } from '../../shared/saved-products/saved-product.service';
import { basketChoiceTree, choiceText } from './basket-choice-tree';
import { BasketProductIsSavedPipe } from './basket-product-is-saved.pipe';

/** A changed quantity that the platform hasn't confirmed yet. */
interface UnconfirmedQuantity {
  quantity: number;
  /** The last confirmed quantity. Quick taps share this object, so that each change is reported only once. */
  held: { quantity: number };
}

/** Milliseconds after which a slow change covers the page. */
const COVER_DELAY_MS = 600;

/** The lines of a basket. They can be changed in the bag, but not at the checkout or later. */
@Component({
  selector: 'app-custom-basket-card',
  templateUrl: './custom-basket-card.component.html',
  styleUrl: './custom-basket-card.component.css',
  host: { '[class.plain]': '!showImage()' },
  imports: [
    AsyncPipe,
    BasketProductIsSavedPipe,
    PricePipe,
    CustomQuantitySelectorComponent,
    FoodTileComponent,
    Ga4EventDirective,
    HeartComponent,
    KeepFocusDirective,
    RouterLink,
  ],
})
export class CustomBasketCardComponent extends BasketCardBase {
  readonly allowToFavorite = input(false);
  /** Emits a promise that is pending during a change. */
  readonly busyLoader = output<Deferred>();

  private readonly changes = inject(ChangeDetectorRef);
  private readonly saver = inject(SavedProductService);
  private readonly util = inject(LocalUtilService);
  private readonly customerData = inject(MParticleService);
  private readonly user = toSignal(inject(AppStateSelectors).authentication);
  /** Unconfirmed quantities by the id of their line. */
  private readonly pendingQuantities = signal(new Map<number, UnconfirmedQuantity>());
  /**
   * Carries the promises of sent quantities. Their failures are already handled in
   * `changeQuantity`, so covering the page doesn't show them a second time.
   */
  private readonly pendingChanges = new Subject<Promise<void>>();

  protected readonly savedProducts$ = this.saver.getSavedProducts();
  protected readonly canSave = computed(() => this.allowToFavorite() && !!this.user());
  /**
   * An unconfirmed quantity takes precedence: if the basket holds 1 and the guest has tapped up to
   * 3, the card shows 3. Without an entry for the line, the basket's own quantity is shown.
   */
  protected readonly cards = computed(() =>
    (this.order()?.products ?? []).map((line) => ({
      line,
      quantity: this.pendingQuantities().get(line.id)?.quantity ?? line.quantity,
      options: choiceText(basketChoiceTree(line.choices)),
      image: this.getProductImage(line),
      product: this.getMenuProduct(line),
      category: this.getMenuCategory(line)?.slug,
    })),
  );

  constructor() {
    super();
    // Cover the page late, so that quick taps still reach the buttons.
    this.pendingChanges
      .pipe(debounceTime(COVER_DELAY_MS), takeUntilDestroyed())
      .subscribe((change) => void this.whileBusy(() => change));
  }

  /** Sends the new quantity, and shows the basket's quantity again if that fails. */
  async changeQuantity(line: BasketProduct, { value: quantity }: Pick<QuantityChange, 'value'>): Promise<void> {
    const last = this.pendingQuantities().get(line.id);
    // Compares with the last tapped quantity, not with the basket's. If the basket holds 1 and 2
    // is pending, going back to 1 is a real change and has to be sent. Zero and less are ignored
    // here, since removing a line is the task of `removeLine`.
    if (quantity <= 0 || quantity === (last?.quantity ?? line.quantity)) return;
    // Each step is a new object, because `isLast` compares identity: two steps with the same
    // quantity must still be told apart. Only `held` is passed on from step to step.
    const step = { quantity, held: last?.held ?? { quantity: line.quantity } };
    // Ignore the result if a later step was sent.
    const isLast = () => this.pendingQuantities().get(line.id) === step;
    // The signal needs a new map. Changing the old one in place would keep its identity, and
    // `cards` wouldn't be computed again.
    this.pendingQuantities.update((pendingQuantities) => new Map(pendingQuantities).set(line.id, step));
    // Give the selector the new quantity now. Otherwise it wouldn't notice a quick return to the old one.
    this.changes.detectChanges();
    // The failure is caught here, so that the code below still drops the pending quantity. A
    // refusal of an earlier step stays silent, because a later one will decide what is shown.
    const change = this.updateProduct(line, step).catch((failure) => {
      if (isLast()) this.bag.showFailure(failure);
    });
    this.pendingChanges.next(change);
    await change;
    if (isLast())
      this.pendingQuantities.update(
        (pendingQuantities) => new Map([...pendingQuantities].filter(([id]) => id !== line.id)),
      );
  }

  /**
   * Call this only while `location` is set, because the `!` checks nothing at runtime.
   */
  saveProduct(line: BasketProduct): Promise<void> {
    return this.whileBusy(() => this.saver.saveProduct(line, this.location()!));
  }

  deleteSavedProduct(saved: SavedProduct): Promise<void> {
    return this.whileBusy(() => this.saver.deleteSavedProduct(saved));
  }

  /**
   * Covers the page while the base class removes the line. A failure is shown and not passed on,
   * so the promise resolves in that case too.
   */
  protected override removeLine(line: BasketProduct): Promise<void> {
    return this.whileBusy(() => super.removeLine(line));
  }

  protected heartEvent({ slug }: BasketProduct, feature: string) {
    const params = { screen_name: 'bag', feature, item: slug, interaction: 'CTA_Click' };
    return { event_name: 'save_product', params };
  }

  /**
   * Adds the report to mParticle, with the full quantity of the line. It needs the menu's product,
   * so a line without one is reported by the base class alone.
   */
  protected override reportRemoved(line: BasketProduct, product?: Product): void {
    super.reportRemoved(line, product);
    if (product)
      void this.customerData.removeMParticleProduct(piecesOf(product, line.quantity), this.cartEntryOf(line));
  }

  /**
   * Reports the difference between the returned quantity and `held`, and then moves `held`
   * forward. From 1, with taps to 2 and 3, the answers give +1 and +1. If the first step is
   * refused, the answer to the second gives +2, so nothing is lost or counted twice.
   */
  private async updateProduct(line: BasketProduct, { quantity, held }: UnconfirmedQuantity): Promise<void> {
    const action = await this.actions.updateInBasket([new BasketProduct({ ...line, quantity })]);
    const updated = action?.payload.products.find(({ id }) => id === line.id);
    // Without an answer, or if the line is no longer in the basket, there is no quantity to
    // compare.
    if (!updated) return;
    const change = updated.quantity - held.quantity;
    held.quantity = updated.quantity;
    if (change) this.reportChange(updated, change);
  }

  /** Reports only the difference: added items to all providers, removed ones only to mParticle. */
  private reportChange(line: BasketProduct, change: number): void {
    const categoryProduct = this.getMenuProduct(line);
    // The sign is carried by the action: a change from 3 to 1 is sent as quantity 2 with
    // `RemoveFromCart`.
    const quantity = Math.abs(change);
    if (change > 0) {
      const basketProduct = new BasketProduct({ ...line, quantity, totalcost: line.costperproduct });
      const addMethod = AddMethod.CART;
      this.events.addedToBasket([new AddedToBasketEvent({ categoryProduct, basketProduct, addMethod })]);
    }
    // The records for mParticle take name and cost from the menu's product, so they can't be built
    // without it. The event above is sent even then.
    if (!categoryProduct) return;
    const { AddToCart, RemoveFromCart } = MParticleProductActionType;
    const action = change > 0 ? AddToCart : RemoveFromCart;
    void this.customerData.updateMParticleCart(piecesOf(categoryProduct, quantity), action, this.cartEntryOf(line));
  }

  private cartEntryOf({ id }: BasketProduct): object {
    const restaurant = this.location();
    return {
      id,
      location: restaurant ? restaurantEntry(restaurant) : '',
      source: this.customerData.source,
      basket_id: this.order()?.id ?? '',
    };
  }

  /**
   * Emits a promise, runs the step and resolves the promise in `finally`, so that the page doesn't
   * stay covered after a failure. Failures are shown here and not thrown again, so callers can't
   * tell them from success.
   */
  private async whileBusy(step: () => Promise<unknown>): Promise<void> {
    const busy = this.util.loadingPromise();
    this.busyLoader.emit(busy);
    try {
      await step();
    } catch (failure) {
      this.bag.showFailure(failure);
    } finally {
      busy.resolve();
    }
  }
}

function piecesOf(product: Product, quantity: number) {
  return productData({ name: product.name, cost: product.cost, quantity }, product);
}
