import { Injectable, inject } from '@angular/core';
import { Params, Router } from '@angular/router';
import { askGuest, tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { OloReward } from '../../../core/models/olo-reward.model';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { ProductForm } from '../../../core/product/product-form';
import { ProductFormService } from '../../../core/product/product-form.service';
import { STYLED_ALERT_TITLES } from '../../../core/shell/alert-words';
import { linesOf, namedProducts, offerProducts } from '../../shared/offers/offer-products';
import { OfferStep, nextOfferStep } from '../../shared/offers/offer-step';
import { ADD_ITEMS, PendingOfferService } from '../pending-offer.service';

/** An offer's reward, with the restaurant and the menu where it is used. */
interface OfferContext {
  reward: OloReward;
  menu: Menu;
  restaurant: Restaurant | undefined;
}

/** Adds the items that an offer needs, or lets the member choose them. Never applies the offer. */
@Injectable({ providedIn: 'root' })
export class OfferService {
  private readonly forms = inject(ProductFormService);
  private readonly actions = inject(AppStateActions);
  private readonly router = inject(Router);
  private readonly pending = inject(PendingOfferService);
  private readonly text = texts('Common.Labels');

  /**
   * Returns `true` if the bag has all items of the offer, so that it can be applied. Otherwise the member was told why
   * not, or is choosing the missing items while the offer is pending.
   */
  async proceedProductByOffer(reward: OloReward, menu: Menu, basket: Basket): Promise<boolean> {
    const context = contextOf(reward, menu, basket);
    const step = nextOfferStep(reward, menu, basket);
    switch (step.kind) {
      case 'apply':
        return true;
      case 'add':
        return this.addOrChooseItems(step, context);
      case 'pick':
        this.openAfterQuestion(() => this.openPicker(step.params, context), { asksFirst: step.asksFirst });
        return false;
      case 'shop':
        this.openAfterQuestion(() => this.openShop(step.for, context), { asksFirst: true, button: 'Add Item' });
        return false;
      case 'not-sold':
        this.pending.end();
        void tellGuest(this.actions, {
          title: 'Oops!',
          text: `${context.restaurant?.name ?? 'This restaurant'} doesn't sell what this offer needs.`,
          button: this.text('Okay'),
        });
        return false;
    }
  }

  /** Adds the items that need no choice, after the member has chosen the others. Returns `false` if that fails. */
  async addRemainingItems(reward: OloReward, menu: Menu, basket: Basket): Promise<boolean> {
    const step = nextOfferStep(reward, menu, basket);
    if (step.kind !== 'add') return true;
    const { ready } = await this.splitByChoice(step, contextOf(reward, menu, basket));
    return this.add(ready);
  }

  /** Returns the lines with the offer's products that were added since the member requested it. */
  linesAddedFor({ externalreference, meta_data: offer }: OloReward, menu: Menu, basket: Basket): BasketProduct[] {
    const before = this.pending.linesBeforeRequest(externalreference);
    if (!before || !offer) return [];
    const { primary, conditional } = offerProducts(offer, menu);
    const products = [...primary, ...conditional, ...namedProducts(offer, menu)];
    return linesOf(products, basket).filter(({ id }) => !before.includes(id));
  }

  /**
   * Adds the items. If some need a choice, only opens their pages, one after the other. `addRemainingItems` adds the
   * rest later, so that a member who gives up has no unwanted items.
   */
  private async addOrChooseItems(step: OfferStep & { kind: 'add' }, context: OfferContext): Promise<boolean> {
    const { ready, open } = await this.splitByChoice(step, context);
    if (!open.length) return this.add(ready);
    this.openAfterQuestion(() => this.openProduct(open, context), {
      asksFirst: step.asksFirst || step.items.length > 1,
    });
    return false;
  }

  private async splitByChoice({ items }: OfferStep & { kind: 'add' }, context: OfferContext) {
    const ready: ProductForm[] = [];
    const open: Product[] = [];
    for (const { product, needsChoice } of items) {
      const form = await this.formOf(product, context);
      if (needsChoice || !form.isAddable()) open.push(product);
      else ready.push(form);
    }
    return { ready, open };
  }

  private async formOf(product: Product, { restaurant }: OfferContext): Promise<ProductForm> {
    return this.forms.productForm(product, await this.actions.getModifiers(restaurant, product, { store: false }));
  }

  /** Returns whether all items were added. Those added before a failure stay, and count at the next attempt. */
  private async add(forms: ProductForm[]): Promise<boolean> {
    try {
      for (const form of forms) await form.addToBag({ validate: true });
      return true;
    } catch (failure) {
      this.pending.end();
      void tellGuest(this.actions, { title: 'Oops!', failure, button: this.text('Okay'), hasCloseButton: true });
      return false;
    }
  }

  /** Calls `go`, with `asksFirst` only if the member agrees. Callers don't wait, so the bag isn't blocked meanwhile. */
  private openAfterQuestion(go: () => Promise<unknown>, { asksFirst = false, button = 'Select Item' }): void {
    const question = {
      title: STYLED_ALERT_TITLES.offerSelection,
      text: ADD_ITEMS,
      button,
      closeButton: this.text('Cancel'),
      ionAlert: false,
    };
    const answer = asksFirst ? askGuest(this.actions, question) : Promise.resolve(true);
    answer
      .then((isAgreed) => (isAgreed ? go() : this.pending.end()))
      .catch((failure) => tellGuest(this.actions, { failure }));
  }

  private openPicker(params: Params, { reward, restaurant }: OfferContext): Promise<boolean> {
    const queryParams = { applyOffer: true, ...params };
    return this.router.navigate(['/location', restaurant?.slug, 'menu', 'select-item', reward.externalreference], {
      queryParams,
    });
  }

  private openProduct([first, ...rest]: Product[], context: OfferContext): Promise<boolean> {
    const nextProduct = rest.map(({ id }) => id);
    const queryParams = { offerId: context.reward.externalreference, ...(rest.length && { nextProduct }) };
    return this.router.navigate(productPath(first, context), { queryParams });
  }

  private openShop(wanted: Product | 'partner' | 'anything', context: OfferContext): Promise<boolean> {
    const path =
      typeof wanted === 'object' ? productPath(wanted, context) : ['/location', context.restaurant?.slug, 'menu'];
    return this.router.navigate(path);
  }
}

function contextOf(reward: OloReward, menu: Menu, { restaurant }: Basket): OfferContext {
  return { reward, menu, restaurant: restaurant ?? menu.restaurant };
}

function productPath(product: Product, { menu, restaurant }: OfferContext): unknown[] {
  const category = product.category_slug ?? menu.getCategoryByProduct(product)?.slug;
  return ['/location', restaurant?.slug, 'menu', category, product.slug];
}
