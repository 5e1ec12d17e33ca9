/*
 * Lays out the product page for a narrow column and inherits its behaviour from
 * `ProductDetailBase`, except for closing. The same component serves the modal and the page with
 * its own URL, and `modalView()` tells which of the two is open.
 */
import { Component } from '@angular/core';
import { ProductDetailBase } from '../../../core/product/product-detail.base';
import { CloseButtonComponent } from '../../shared/close-button.component';
import { CustomQuantitySelectorComponent } from '../../shared/custom-quantity-selector.component';
import { FoodTileComponent } from '../../shared/food-tile.component';
import { CustomPdpFormSwitchComponent } from './custom-pdp-form-switch.component';
import { PdpBarComponent } from './pdp-bar.component';
import { SpecialInstructionsComponent } from './special-instructions.component';

/** A product page in one narrow column, in a modal or with its own URL. */
@Component({
  selector: 'app-custom-pdp-modal',
  templateUrl: './custom-pdp-modal.component.html',
  styleUrl: './custom-pdp-modal.component.css',
  imports: [
    CloseButtonComponent,
    CustomPdpFormSwitchComponent,
    CustomQuantitySelectorComponent,
    FoodTileComponent,
    PdpBarComponent,
    SpecialInstructionsComponent,
  ],
})
export class CustomPdpModalComponent extends ProductDetailBase {
  /** Outside a modal, opens the menu instead. */
  override async dismissModal(data?: unknown): Promise<void> {
    // With its own URL there is no modal to close, so leaving means navigating, and `data` isn't
    // passed on.
    if (this.modalView()) await super.dismissModal(data);
    else await this.router.navigate(this.menuLink());
  }
}
