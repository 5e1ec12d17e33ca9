import { Injectable, inject } from '@angular/core';
import { Observable, catchError, defer, distinctUntilChanged, filter, firstValueFrom, map, of, switchMap } from 'rxjs';
import { GorvelLocationService } from '../../../core/api/gorvel-location.service';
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
import { OutsideServices, brandAnalytics } from '../../analytics/outside-services.service';
import { getBasketChoices, getChoices, getFlatChoicesIds } from './saved-choices';

/** A product of the menu as somebody has put it together, such as a line of the bag. */
export interface SavedProductConfiguration {
  categoryProduct?: Product | null;
  choices: BasketChoice[];
}

/** This phone shows dialogs without their movement. */
const STILL_PHONE = 'iPhone12,8';

const unavailableAlert = () =>
  import('../unavailable-item-alert.component').then((file) => file.UnavailableItemAlertComponent);
const nameDialog = () =>
  import('./saved-product-name-modal.component').then((file) => file.SavedProductNameModalComponent);

/** The items that a member keeps the way she likes them: to save one, to delete it, to put it into the bag again. */
@Injectable({ providedIn: 'root' })
export class SavedProductService {
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly locations = inject(GorvelLocationService);
  private readonly modals = new Modals();
  private readonly device = inject(DeviceInfo);
  private readonly outside = inject(OutsideServices);
  private readonly text = texts();

  /** The list of whoever is signed in, loaded for each subscriber. After a failed load the last one known stays. */
  getSavedProducts(): Observable<SavedProduct[]> {
    const list = this.selectors.savedProducts.pipe(map((products) => products ?? []));
    const load = defer(() => this.actions.getSavedProducts()).pipe(catchError(() => of(null)));
    return this.selectors.authentication.pipe(
      distinctUntilChanged((one, other) => one?.emailaddress === other?.emailaddress),
      switchMap((user) => (user ? load.pipe(switchMap(() => list)) : of([]))),
    );
  }

  /** Asks for a name and keeps the item under it. */
  async saveProduct(item: SavedProductConfiguration, restaurant: Restaurant | null | undefined): Promise<void> {
    const { categoryProduct, choices } = item;
    if (!categoryProduct) return this.showErrorMsg();
    const name = await this.askForName(categoryProduct.name);
    if (!name) return;
    try {
      const groups = await this.actions.getModifiers(restaurant, categoryProduct, { store: false });
      const { chainproductid } = categoryProduct;
      const product = { chainproductid, quantity: 1, choices: getChoices(choices, groups) };
      await this.actions.addSavedProduct({ name, product });
      this.report('favorite_add', categoryProduct.name);
    } catch {
      this.showErrorMsg();
    }
  }

  /** Asks first. Tells whether the item is gone; fails when it should be and is not. */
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

  /** The saved item that is of the same product with the same options, in whatever quantity. */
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

  /** Makes a line of today's menu from a saved item. Tells whether it is in the bag; if not, an alert has said so. */
  async addToBasketSavedProduct(
    { product }: SavedProduct,
    restaurant: Restaurant | null | undefined,
    menu?: Menu | null,
  ): Promise<boolean> {
    try {
      const known = product.availability?.available && (menu ?? (await this.menuOf(restaurant)));
      const found = known && getProductByChainId(product.chainproductid, known);
      if (found) {
        const { id } = found;
        const groups = await this.actions.getModifiers(restaurant, found, { store: false });
        const choices = getBasketChoices(product.choices, groups);
        await this.actions.addToBasket([
          new BasketProduct({ id, productid: id, quantity: product.quantity || 1, choices }),
        ]);
        return true;
      }
    } catch {
      // The platform's own words are about option groups that the guest doesn't see here.
    }
    await this.showAvailableErrorMsg();
    return false;
  }

  /** Waits until there is a bag to put it into. */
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

  showErrorMsg(): void {
    const text = 'Item cannot be favorited at this moment, please try again next time';
    void tellGuest(this.actions, { title: 'Oops!', text, button: 'Okay', hasCloseButton: true });
  }

  /** Done as soon as the alert shows. */
  async showAvailableErrorMsg(): Promise<void> {
    const isStill = window.innerWidth < 1024 && (await this.device.phone())?.model === STILL_PHONE;
    const look = { label: 'Oops!', id: 'alertModal', cssClass: 'global-alert', animated: !isStill };
    await new Promise<void>((opened) => {
      // Without a connection there is nothing to wait for.
      void this.modals.ask(unavailableAlert, { ...look, opened }).then(() => opened());
    });
  }

  private report(event: 'favorite_add' | 'favorite_remove', name: string): void {
    this.outside.tell(brandAnalytics, (brand) => brand.favoriteEvent(event, name, 'item'));
  }

  private async askForName(name: string): Promise<string | undefined> {
    const answer = await this.modals.ask<{ name: string }>(nameDialog, {
      label: 'Favorite item',
      props: { name },
      cssClass: ['dialog', 'saved-product-modal'],
    });
    return answer?.name;
  }

  /** A restaurant that a search has found comes without its menu. */
  private async menuOf(restaurant: Restaurant | null | undefined): Promise<Menu | null | undefined> {
    return restaurant && (restaurant.menu ?? (await this.locations.location(restaurant.id))?.menu);
  }
}

/** Found among the products that stand directly in a category of the menu. */
export function getProductByChainId(chainproductid: number, menu: Menu): Product | undefined {
  return menu.categories
    .flatMap(({ products }) => products)
    .find((product) => product.chainproductid === chainproductid);
}
