import { Injectable, Type, inject } from '@angular/core';
import { Router } from '@angular/router';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import type { BasketProduct } from '../models/basket-product.model';
import { isCurbsideField } from '../models/curbside-field';
import { OrderCustomField } from '../models/custom-field.model';
import { findProductByProperty, menuProductOf } from '../models/menu-lookups';
import { Product } from '../models/product.model';
import { BRAND_SCREENS } from '../shell/brand-screens';
import { Modals } from '../shell/modals';
import { ResponsiveModalOptions } from '../shell/responsive-modal-options.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import type { CurbsideInfoBase } from './curbside-info.base';

const plainForm = () => import('./core-curbside-info.component').then((file) => file.CoreCurbsideInfoComponent);

/** Finds products in the selected menu, and changes the order to curbside or pickup. */
@Injectable({ providedIn: 'root' })
export class BagService {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly modals = new Modals();
  private readonly brandForm = inject(BRAND_SCREENS).car;
  private readonly router = inject(Router);
  private readonly text = texts('Common.Labels');
  private readonly logger = new Logger('BagService');

  /** Returns the selected menu's record of a product, or the product of a line, if there is one. */
  getMenuProduct(item: Product | BasketProduct): Product | null | undefined {
    const { selectedMenu } = this.state();
    if (!selectedMenu) return null;
    return item instanceof Product
      ? findProductByProperty('id', item.id, selectedMenu)
      : menuProductOf(item, selectedMenu);
  }

  /**
   * Changes the order to curbside and asks for the car's details. Returns whether they were saved. `form` replaces the
   * brand's own form.
   */
  async askForCarDetails(form?: Type<CurbsideInfoBase> | null, overrides?: ResponsiveModalOptions): Promise<boolean> {
    if (!(await this.tryChange(this.actions.makeCurbside()))) return false;
    this.refresh();
    const screen = form ? async () => form : (this.brandForm ?? plainForm);
    const answer = await this.modals.ask(screen, { label: 'Describe your car', cssClass: 'global-alert', overrides });
    return answer === true;
  }

  /** Changes the order to pickup and deletes the car's details. */
  async setToPickup(): Promise<void> {
    if (!(await this.tryChange(this.actions.makePickup()))) return;
    this.refresh();
    const { id, customfields } = this.state().basket ?? {};
    for (const field of customfields?.filter(isCurbsideField) ?? []) {
      try {
        await this.actions.deleteCustomField(new OrderCustomField({ ...field, value: null }), id!);
      } catch (failure) {
        this.logger.error('A detail of the car could not be deleted', failure);
      }
    }
  }

  /** Shows the failure in an alert. */
  showFailure(failure: unknown): void {
    const [title, button] = [this.text('Alert'), this.text('Okay')];
    void tellGuest(this.actions, { title, failure, button, ionAlert: true });
  }

  /** Waits for the change. After a failure, shows it and returns `false`. */
  private async tryChange(change: Promise<void>): Promise<boolean> {
    try {
      await change;
      return true;
    } catch (failure) {
      this.showFailure(failure);
      return false;
    }
  }

  /** Reloads the basket and its restaurant in the background. */
  private refresh(): void {
    this.actions.refreshBasket().catch((failure) => this.logger.error('The bag could not be read anew', failure));
  }

  // For other brands.

  async openCurbsideModal(
    toCurbside: boolean,
    goToCheckout = false,
    component?: Type<CurbsideInfoBase> | null,
    modalOptions?: ResponsiveModalOptions,
  ): Promise<void> {
    if (!toCurbside) return this.setToPickup();
    const isKnown = await this.askForCarDetails(component, modalOptions);
    if (isKnown && goToCheckout) await this.router.navigateByUrl('/order/checkout');
  }

  showError(text: string): void {
    this.showFailure(text);
  }

  showErrorGeneric(text: string): void {
    this.showFailure(text);
  }
}
