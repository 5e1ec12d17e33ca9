/*
 * Shows one favourite order and lets it be viewed or removed. The component is its own dialog:
 * viewing it from the tile opens the same class again in a sheet, with isModal set. The sheet gets
 * the values that the tile's signals hold at that moment. Removal runs in the base class, and its
 * result decides whether the dialog closes.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { addressLine } from '../../../core/models/address-line';
import { FavoriteOrderCardBase } from '../../../core/orders/favorite-order-card.base';
import { moreItemsLabel } from '../../../core/orders/order-words';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { GlobalModalService } from '../../../core/shell/global-modal.service';
import { modalCloser } from '../../../core/shell/modal-closer';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { CloseButtonComponent } from '../../shared/close-button.component';
import { HeartComponent } from '../../shared/heart.component';
import { BrandOrders } from '../custom-order.service';
import { OrderButtonsComponent } from './order-buttons.component';
import { OrderLinesComponent } from './order-lines.component';

/** A favourite order, as a tile or with all its lines. */
@Component({
  selector: 'app-custom-favorite-order-card',
  templateUrl: './custom-favorite-order-card.component.html',
  styleUrl: './order-card.css',
  imports: [BusyDirective, CloseButtonComponent, HeartComponent, OrderButtonsComponent, OrderLinesComponent],
  providers: [BrandOrders],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomFavoriteOrderCardComponent extends FavoriteOrderCardBase {
  /** Whether to show all lines instead of the tile. */
  readonly isModal = input(false);

  protected readonly close = modalCloser();
  private readonly dialogs = inject(GlobalModalService);
  private readonly state = inject(AppStateSelectors).now;

  protected readonly additionalItemsDisplay = computed(() => moreItemsLabel(this.favoriteOrder().products));
  protected readonly address = computed(() => addressLine(this.storeInfo()));
  /** The name in the labels of the buttons. Contains the restaurant if another one has a favourite of this name. */
  protected readonly distinctName = computed(() => {
    // Two favourites of one name at the same vendor do not count as shared. With "The usual" at
    // vendors 101 and 110, the first becomes "The usual at Main Street". While the favourites are
    // not loaded, isShared is undefined and the plain name is used.
    const { name, vendorid, restaurant } = this.favoriteOrder();
    const isShared = this.state().favoriteOrders?.some((other) => other.name === name && other.vendorid !== vendorid);
    return isShared && restaurant ? `${name} at ${restaurant.storename}` : name;
  });

  viewOrder(): void {
    void this.dialogs.addModal({
      modalOptions: {
        component: CustomFavoriteOrderCardComponent,
        componentProps: { favoriteOrder: this.favoriteOrder(), storeInfo: this.storeInfo(), isModal: true },
        cssClass: 'sheet',
        htmlAttributes: { 'aria-label': 'Favorite Order' },
      },
    });
  }

  /** Also closes the dialog after the favourite is removed. */
  override async deleteFavoriteOrder(): Promise<boolean> {
    const isGone = await super.deleteFavoriteOrder();
    // A result of false leaves the dialog open with the favourite still in it. The wait makes the
    // caller's promise settle only after closing is done.
    if (isGone) await this.close();
    return isGone;
  }
}
