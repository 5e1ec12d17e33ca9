import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { FavoriteOrder } from '../../../core/models/favorite-order.model';
import { Order } from '../../../core/models/order.model';
import { PageWork } from '../../../core/shell/page-visit';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { Environment } from '../../settings/environment';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { SavedItemCardComponent } from '../../shared/saved-products/saved-item-card.component';
import { CardRowComponent } from './card-row.component';
import { CustomFavoriteOrderCardComponent } from './custom-favorite-order-card.component';
import { CustomRecentOrderCardComponent } from './custom-recent-order-card.component';

/** Three rows of cards: the member's recent orders, favourite orders and saved items. */
@Component({
  selector: 'app-recent-orders-swiper',
  templateUrl: './recent-orders-swiper.component.html',
  styleUrl: './recent-orders-swiper.component.css',
  imports: [
    CardRowComponent,
    CustomFavoriteOrderCardComponent,
    CustomRecentOrderCardComponent,
    FailedLoadComponent,
    SavedItemCardComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RecentOrdersSwiperComponent {
  /** Lists are `undefined` or `null` until they are loaded. */
  readonly recentOrders = input<Order[] | null>();
  readonly favoriteOrders = input<FavoriteOrder[] | null>();
  /** Loads the lists. If it has failed, missing lists are hidden. */
  readonly loading = input.required<PageWork>();

  private readonly selectors = inject(AppStateSelectors);
  private readonly platform = inject(Platform);
  protected readonly savedProducts = toSignal(this.selectors.savedProducts, { requireSync: true });
  protected readonly location = toSignal(this.selectors.selectedLocation, { requireSync: true });

  protected readonly noItemsUrl = computed(() => {
    const restaurant = this.location();
    return restaurant ? `/location/${restaurant.slug}/menu` : '/';
  });
  /** Whether this is a phone or tablet, where only the first row has a text if it is empty. */
  protected readonly isMobileDevice =
    !!Environment.isMobileApp || (['ios', 'android', 'mobileweb'] as const).some((name) => this.platform.is(name));

  /** Which lists to show: after a failure, only the loaded ones. */
  protected readonly shown = computed(() => {
    const isShown = (list: unknown) => !!list || !this.loading().hasFailed();
    return {
      recents: isShown(this.recentOrders()),
      favorites: isShown(this.favoriteOrders()),
      savedItems: isShown(this.savedProducts()),
    };
  });
  protected readonly isMissing = computed(() => Object.values(this.shown()).includes(false));
}
