import { Injectable, inject } from '@angular/core';
import { Observable, catchError, defer, distinctUntilChanged, filter, firstValueFrom, map, of, switchMap } from 'rxjs';
import { GorvelLocationService } from '../../../core/api/gorvel-location.service';
import { MemberSession } from '../../../core/api/member-session.service';
import { askGuest, tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';
import { BasketChoice, BasketProduct } from '../../../core/models/basket-product.model';
import { Menu } from '../../../core/models/menu.model';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { DeviceInfo } from '../../../core/native/device-info.adapter';
import { Modals } from '../../../core/shell/modals';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { isHandled } from '../../../core/util/handled-failure';
import { isWithoutResponse } from '../../../core/util/ordering-failure';
import { OutsideServices, brandAnalytics } from '../../analytics/outside-services.service';
import { getBasketChoices, getChoices, getFlatChoicesIds } from './saved-choices';

/** A product of the menu with selected options, such as a line of the bag. */
export interface SavedProductConfiguration {
  categoryProduct?: Product | null;
  choices: BasketChoice[];
}

/** On this phone model, the alert opens without an animation. */
const STILL_PHONE = 'iPhone12,8';

const unavailableAlert = () =>
  import('../unavailable-item-alert.component').then((file) => file.UnavailableItemAlertComponent);
const nameDialog = () =>
  import('./saved-product-name-modal.component').then((file) => file.SavedProductNameModalComponent);

/** Saves a member's items with their options, deletes them, and adds them to the bag. */
@Injectable({ providedIn: 'root' })
export class SavedProductService {
  private readonly actions = inject(AppStateActions);
  private readonly session = inject(MemberSession);
  private readonly selectors = inject(AppStateSelectors);
  private readonly locations = inject(GorvelLocationService);
  private readonly modals = new Modals();
  private readonly device = inject(DeviceInfo);
  private readonly outside = inject(OutsideServices);
  private readonly text = texts();

  /** Emits the current member's list, which is loaded if necessary. After a failure, emits the last known list. */
  getSavedProducts(): Observable<SavedProduct[]> {
    const list = this.selectors.savedProducts.pipe(map((products) => products ?? []));
    const load = defer(() => this.actions.getSavedProducts()).pipe(catchError(() => of(null)));
    return this.selectors.authentication.pipe(
      distinctUntilChanged((one, other) => one?.emailaddress === other?.emailaddress),
      switchMap((user) => (user ? load.pipe(switchMap(() => list)) : of([]))),
    );
  }

  /** Asks for a name, then saves the item with it. */
  async saveProduct(item: SavedProductConfiguration, restaurant: Restaurant | null | undefined): Promise<void> {
    const { categoryProduct, choices } = item;
    if (!categoryProduct) return this.showErrorMsg();
    const name = await this.askForName(categoryProduct.name);
    if (!name) return;
    try {
      await this.session.whileSignedIn(async () => {
        const groups = await this.actions.getModifiers(restaurant, categoryProduct, { store: false });
        const { chainproductid } = categoryProduct;
        const product = { chainproductid, quantity: 1, choices: getChoices(choices, groups) };
        await this.actions.addSavedProduct({ name, product });
      });
      this.report('favorite_add', categoryProduct.name);
    } catch (failure) {
      this.showErrorMsg(failure);
    }
  }

  /** Deletes the item after a confirmation. Returns whether it was deleted, and rejects if that fails. */
  async deleteSavedProduct(product: SavedProduct): Promise<boolean> {
    const isConfirmed = await askGuest(this.actions, {
      title: this.text('Alert_Action.delete_fav_alert.title'),
      text: this.text('Alert_Action.delete_fav_alert.description'),
      button: this.text('Common.Labels.Remove'),
      closeButton: this.text('Common.Labels.changed_my_mind'),
    });
    if (!isConfirmed) return false;
    await this.actions.deleteSavedProduct(product);
    this.report('favorite_remove', product.name);
    return true;
  }

  /** Returns the saved item with the same product and options, in any quantity; `null` if there is none. */
  async getSelectedProduct(
    item: SavedProductConfiguration | null | undefined,
    products: SavedProduct[] | null | undefined,
    restaurant: Restaurant | null | undefined,
  ): Promise<SavedProduct | null> {
    const product = item?.categoryProduct;
    const alike = (products ?? []).filter((saved) => saved.product.chainproductid === product?.chainproductid);
    if (!product || !alike.length) return null;
    const groups = await this.actions.getModifiers(restaurant, product, { store: false });
    const ids = getFlatChoicesIds(getChoices(item.choices, groups));
    return alike.find((saved) => getFlatChoicesIds(saved.product.choices) === ids) ?? null;
  }

  /** Adds a saved item to the bag. Returns whether that has worked. If not, shows an alert. */
  async addToBasketSavedProduct(
    saved: SavedProduct,
    restaurant: Restaurant | null | undefined,
    menu?: Menu | null,
  ): Promise<boolean> {
    try {
      if (await this.session.whileSignedIn(() => this.addIfSold(saved, restaurant, menu))) return true;
    } catch (failure) {
      if (isHandled(failure)) return false;
      if (isWithoutResponse(failure)) {
        void tellGuest(this.actions, { failure });
        return false;
      }
      // Ignore a refusal's text, because it may be about option groups that the guest doesn't see here.
    }
    await this.showAvailableErrorMsg();
    return false;
  }

  /** Waits for a basket, then adds the saved item. */
  async addToBasketSavedProductById(id: string): Promise<boolean> {
    const [products, { restaurant }] = await Promise.all([
      firstValueFrom(this.getSavedProducts()),
      firstValueFrom(this.selectors.basket.pipe(filter((basket) => !!basket))),
    ]);
    const product = products.find((saved) => String(saved.id) === id);
    if (product) return this.addToBasketSavedProduct(product, restaurant, restaurant?.menu);
    await this.showAvailableErrorMsg();
    return false;
  }

  showErrorMsg(failure?: unknown): void {
    const text = 'Item cannot be favorited at this moment, please try again next time';
    void tellGuest(this.actions, { failure, title: 'Oops!', text, button: 'Okay', hasCloseButton: true });
  }

  /** Shows that the item isn't available. Resolves as soon as the alert is open. */
  async showAvailableErrorMsg(): Promise<void> {
    const isStill = window.innerWidth < 1024 && (await this.device.phone())?.model === STILL_PHONE;
    const look = { label: 'Oops!', id: 'alertModal', cssClass: 'global-alert', animated: !isStill };
    await new Promise<void>((opened) => {
      // Also resolves if the alert can't be opened without a connection.
      void this.modals.ask(unavailableAlert, { ...look, opened }).then(() => opened());
    });
  }

  /** Returns `false` if the restaurant doesn't sell the item. */
  private async addIfSold(
    { product }: SavedProduct,
    restaurant: Restaurant | null | undefined,
    menu?: Menu | null,
  ): Promise<boolean> {
    const known = product.availability?.available && (menu ?? (await this.loadMenu(restaurant)));
    const found = known && getProductByChainId(product.chainproductid, known);
    if (!found) return false;
    const { id } = found;
    const groups = await this.actions.getModifiers(restaurant, found, { store: false });
    const choices = getBasketChoices(product.choices, groups);
    await this.actions.addToBasket([
      new BasketProduct({ id, productid: id, quantity: product.quantity || 1, choices }),
    ]);
    return true;
  }

  private report(event: 'favorite_add' | 'favorite_remove', name: string): void {
    void this.outside.call(brandAnalytics, (brand) => brand.favoriteEvent(event, name, 'item'));
  }

  private async askForName(name: string): Promise<string | undefined> {
    const answer = await this.modals.ask<{ name: string }>(nameDialog, {
      label: 'Favorite item',
      props: { name },
      cssClass: ['dialog', 'saved-product-modal'],
    });
    return answer?.name;
  }

  /** Loads the menu if necessary, because restaurants from a search don't have it. */
  private async loadMenu(restaurant: Restaurant | null | undefined): Promise<Menu | null | undefined> {
    return restaurant && (restaurant.menu ?? (await this.locations.location(restaurant.id))?.menu);
  }
}

/** Doesn't search sub-categories. */
export function getProductByChainId(chainproductid: number, menu: Menu): Product | undefined {
  return menu.categories
    .flatMap(({ products }) => products)
    .find((product) => product.chainproductid === chainproductid);
}
