import { Location } from '@angular/common';
import { Directive, OnDestroy, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { distinctUntilChanged, map, switchMap } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { LocationService } from '../shell/location.service';
import { modalCloser } from '../shell/modal-closer';
import { PageVisit, PageWork } from '../shell/page-visit';
import { Saving } from '../shell/saving';
import { SeoService } from '../shell/seo.service';
import { waitTimeText } from '../shell/wait-time-label';
import { memberOwned } from '../state/member-owned';
import { Logger } from '../util/logger.service';
import { MemberOrderBase } from './member-order.base';

/** Details of a placed order or a favourite, as a page or a dialog. */
@Directive()
export abstract class OrderDetailsBase extends MemberOrderBase implements OnDestroy {
  /** Id of the order in a dialog. A page reads it from the URL. */
  readonly id = input<string | number | null>();
  readonly isModalView = input(false);
  readonly orderType = input<'recent' | 'favorite'>('recent');

  private readonly logger = new Logger('OrderDetailsBase');
  private readonly ordering = inject(OloOrderingService);
  private readonly locations = inject(LocationService);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly history = inject(Location);
  private readonly params = toSignal(this.route.paramMap);
  private readonly favorites = toSignal(this.selectors.favoriteOrders, { requireSync: true });
  private readonly visit = new PageVisit();
  protected readonly dismissModal = modalCloser();

  /** Loads the current order, and the member's lists. */
  readonly loading = new PageWork(this.visit, switchMap);
  readonly orderBusy = new Saving();

  private readonly shown = memberOwned<Order>();
  readonly order = computed(() => this.shown() ?? null);
  readonly fav = computed(() => {
    const id = String(this.shownId());
    return this.orderType() === 'favorite'
      ? this.favorites()?.find((favorite) => String(favorite.id) === id)
      : undefined;
  });
  readonly selectedLocation = computed(() => (this.order() ?? this.fav())?.restaurant ?? null);
  readonly selectedMenu = computed(() => this.selectedLocation()?.menu ?? null);
  readonly driverData = computed(() => this.order()?.deliveries?.[0]);
  readonly waitTimeLabel = this.ofOrder(waitTimeText);
  readonly handoffInstructions = this.ofOrder((order) => this.orders.findHandoffInstructions(order));
  readonly deliveryModeTimeMessage = this.ofOrder((order) => {
    if (order.isCurbside()) return 'Curbside time:';
    return order.isDelivery() ? 'Delivery time:' : 'Pickup time:';
  });
  readonly deliveryModeLocationMessage = this.ofOrder((order) => {
    if (order.isCurbside()) return 'Curbside Location';
    return order.isDelivery() ? 'Delivery' : 'Pickup Location';
  });

  ionViewWillEnter(): void {
    this.visit.begin();
    if (this.isModalView()) return this.doRefresh();
    this.seo.addSeoData(this.route);
    // An anonymous id, because it is stored in the browser's history.
    const members = this.selectors.authentication.pipe(map((user) => user && (user.userguid ?? 'member')));
    this.visit.follow(members.pipe(distinctUntilChanged()), (member) => this.openFor(member));
  }

  ionViewWillLeave(): void {
    this.visit.end();
  }

  ngOnDestroy(): void {
    this.visit.end();
  }

  /** Completes the refresher after success or failure. */
  doRefresh(refresher?: { complete(): unknown }): void {
    this.loading.begin(() => this.load().finally(() => refresher?.complete()));
  }

  /** Reorders. Closes the dialog when the bag opens. */
  createBasketFromOrder(source: Order | FavoriteOrder): void {
    const page = this.router.url;
    void this.orderBusy.run(async () => {
      await this.orders.reorder(source);
      if (this.router.url !== page) await this.dismissModal();
    });
  }

  cancelOrder(order: Order): void {
    void this.orderBusy.run(async () => {
      if (await this.tryChange(this.orders.cancelOrder(order))) this.doRefresh();
    });
  }

  modifyOrder(order: Order): void {
    void this.orderBusy.run(async () => {
      if (!(await this.tryChange(this.orders.modifyOrder(order)))) return;
      await this.router.navigateByUrl('/order/my-bag');
      await this.dismissModal();
    });
  }

  directionsClick(): void {
    const restaurant = this.selectedLocation();
    if (restaurant) this.locations.directionsClick(restaurant);
  }

  private shownId(): string | number | null | undefined {
    return this.id() ?? this.params()?.get('id');
  }

  /**
   * The URL opens the order for everyone, including guests. But after a member has viewed it, that history entry
   * belongs to them, so that neither this page nor Back shows the order to others after the sign-out.
   */
  private openFor(member?: string | null): void {
    const entry = this.history.getState() as { owner?: string } | null;
    if (entry?.owner && entry.owner !== member) {
      void this.router.navigateByUrl('/order/recent', { replaceUrl: true });
      return;
    }
    if (member) this.history.replaceState(this.history.path(true), '', { ...entry, owner: member });
    this.doRefresh();
  }

  private async load(): Promise<void> {
    const lists = this.orders.doRefresh();
    const id = this.shownId();
    if (this.orderType() === 'recent' && id != null) {
      try {
        this.shown.set(await this.ordering.order(String(id), this.authentication(), true));
      } catch (failure) {
        this.logger.error('The order could not be read', failure);
        throw failure;
      }
    }
    await lists;
  }

  private ofOrder<T>(read: (order: Order) => T) {
    return computed(() => {
      const order = this.order();
      return order && read(order);
    });
  }
}
