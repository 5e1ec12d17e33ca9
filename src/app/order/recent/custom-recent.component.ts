import { Component, computed, inject, viewChildren } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { RecentOrdersPageBase } from '../../../core/orders/recent-orders-page.base';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { Saving } from '../../../core/shell/saving';
import { RELOAD } from '../../../punchh/punchh-api.service';
import { Environment } from '../../settings/environment';
import { ContentCardsComponent } from '../../shared/content-cards/content-cards.component';
import { KeepFocusDirective } from '../../shared/keep-focus.directive';
import { NoticeComponent } from '../../shared/notice.component';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PullDownComponent } from '../../shared/pull-down.component';
import { StarTrackerComponent } from '../../shared/star-tracker/star-tracker.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { RecentOrdersSwiperComponent } from './recent-orders-swiper.component';

/** Shows a member's orders, favourites and saved items, and invites guests to join. The phone app's home page. */
@Component({
  selector: 'app-custom-recent',
  templateUrl: './custom-recent.component.html',
  styleUrl: './custom-recent.component.css',
  imports: [
    BusyDirective,
    ContentCardsComponent,
    CustomFooterComponent,
    IonContent,
    KeepFocusDirective,
    NoticeComponent,
    PullDownComponent,
    RecentOrdersSwiperComponent,
    RouterLink,
    StarTrackerComponent,
    TranslatePipe,
  ],
})
export class CustomRecentComponent extends RecentOrdersPageBase {
  protected override readonly environment = Environment;
  private readonly orderFlow = inject(OrderFlowService);

  /** Whether to show content cards: only on phones and tablets, in the app or in a browser. */
  protected readonly isNotWeb =
    (this.platform.is('android') || this.platform.is('ios')) &&
    (!!Environment.isMobileApp || this.platform.is('mobileweb'));

  /** All favourite orders, the newest first. */
  protected readonly newestFavorites = computed(() =>
    this.favoriteOrders()
      ?.slice()
      .sort((one, other) => Number(other.id) - Number(one.id)),
  );
  protected readonly startOrderBusy = new Saving();

  private readonly promotions = viewChildren(ContentCardsComponent);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.promotions().forEach((place) => place.enter());
  }

  startNewOrder(): void {
    void this.startOrderBusy.run(() => this.orderFlow.startNewOrder());
  }

  /** Does nothing, because guests may stay on this page. */
  protected override rejectGuest(): void {}

  /** Also loads the points, which are shown above the lists, because an order may have changed them. */
  protected override async load(force: boolean): Promise<void> {
    const isMember = !!this.authentication();
    if (isMember) this.actions.getPunchhUser(null, RELOAD).catch(() => undefined);
    await Promise.all([super.load(force), isMember && this.actions.getSavedProducts(force)]);
  }
}
