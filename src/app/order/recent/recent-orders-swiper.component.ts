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

/** Three rows of cards: what the member has ordered, her favourite orders, and the single items that she keeps. */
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
  /** Lists are absent as long as nobody knows them. */
  readonly recentOrders = input<Order[] | null>();
  readonly favoriteOrders = input<FavoriteOrder[] | null>();
  /** After a failure, a list that is absent won't come by itself. */
  readonly loading = input.required<PageWork>();

  private readonly selectors = inject(AppStateSelectors);
  private readonly platform = inject(Platform);
  protected readonly savedProducts = toSignal(this.selectors.savedProducts, { requireSync: true });
  protected readonly location = toSignal(this.selectors.selectedLocation, { requireSync: true });

  protected readonly noItemsUrl = computed(() => {
    const restaurant = this.location();
    return restaurant ? `/location/${restaurant.slug}/menu` : '/';
  });
  /** There is little room to tell of what isn't there. */
  protected readonly isMobileDevice =
    !!Environment.isMobileApp || (['ios', 'android', 'mobileweb'] as const).some((name) => this.platform.is(name));

  /** Lists to show: after a failure only those that are known. */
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
