import { Injectable, Type, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import type { BasketProduct } from '../models/basket-product.model';
import { isCurbsideField } from '../models/curbside-field';
import { OrderCustomField } from '../models/custom-field.model';
import { findProductByProperty } from '../models/menu-lookups';
import { Product } from '../models/product.model';
import { ModalController } from '../shell/modal-controller.adapter';
import { presentUntilClosed } from '../shell/present-until-closed';
import { ResponsiveModalOptions, resolveModalOptions } from '../shell/responsive-modal-options.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { orderingFailure } from '../util/ordering-failure';
import type { CurbsideInfoBase } from './curbside-info.base';

/** What several pages need of the bag: the menu's side of a line, and the way to curbside and back. */
@Injectable({ providedIn: 'root' })
export class BagService {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly modals = inject(ModalController);
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);
  private readonly logger = new Logger('BagService');

  /** The chosen menu's product of a line, or the same product as that menu has it. Null while no menu is chosen. */
  getMenuProduct(item: Product | BasketProduct): Product | null | undefined {
    const { selectedMenu } = this.state();
    const id = item instanceof Product ? item.id : (item.productId ?? item.productid);
    return selectedMenu ? findProductByProperty('id', id, selectedMenu) : null;
  }

  /**
   * Has the order brought to the car and asks for its description; `goToCheckout` opens the checkout once that is saved.
   * The default form draws nothing: a brand passes its own.
   */
  async openCurbsideModal(
    toCurbside: boolean,
    goToCheckout = false,
    component?: Type<CurbsideInfoBase> | null,
    modalOptions?: ResponsiveModalOptions,
  ): Promise<void> {
    if (!toCurbside) return this.setToPickup();
    if (!this.state().basket?.isCurbside() && !(await this.switched(this.actions.makeCurbside()))) return;
    this.refresh();
    const own = {
      component: component ?? (await defaultForm()),
      cssClass: 'global-alert',
      htmlAttributes: { 'aria-label': 'Describe your car' },
    };
    const { data } = await presentUntilClosed(await this.modals.create(resolveModalOptions(own, modalOptions)));
    if (data === true && goToCheckout) await this.router.navigateByUrl('/order/checkout');
  }

  /** Has the guest come in for the order and forgets the car. */
  async setToPickup(): Promise<void> {
    if (!(await this.switched(this.actions.makePickup()))) return;
    this.refresh();
    const { id, customfields } = this.state().basket ?? {};
    for (const field of customfields?.filter(isCurbsideField) ?? []) {
      try {
        await this.actions.deleteCustomField(new OrderCustomField({ ...field, value: null }), id!);
      } catch (failure) {
        this.logger.error('err deleting custom field... ', orderingFailure(failure));
      }
    }
  }

  showError(text: string): void {
    this.showErrorGeneric(text);
  }

  showErrorGeneric(text: string): void {
    const config = new AlertModalConfig({
      title: this.translate.instant('Common.Labels.Alert'),
      description: [text],
      button: this.translate.instant('Common.Labels.Okay'),
      hasCloseButton: false,
      ionAlert: true,
    });
    // An alert that is closing right now must be gone first.
    setTimeout(() => this.actions.openAlertModal(config));
  }

  /** Whether the hand-off has changed; if not, the guest has been told. */
  private async switched(change: Promise<void>): Promise<boolean> {
    try {
      await change;
      return true;
    } catch (failure) {
      this.showErrorGeneric(orderingFailure(failure).message);
      return false;
    }
  }

  /** Nobody waits for it. */
  private refresh(): void {
    this.actions
      .refreshBasket()
      .catch((failure) => this.logger.error('unable to refresh the bag', orderingFailure(failure)));
  }
}

async function defaultForm(): Promise<Type<CurbsideInfoBase>> {
  return (await import('./core-curbside-info.component')).CoreCurbsideInfoComponent;
}
