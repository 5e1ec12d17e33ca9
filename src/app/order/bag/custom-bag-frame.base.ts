import { Directive, ElementRef, computed, inject, signal, viewChildren } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import {
  EMPTY,
  Subject,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  switchMap,
  take,
  timer,
} from 'rxjs';
import { BagPageBase } from '../../../core/bag/bag-page.base';
import { suggestedProducts } from '../../../core/bag/suggested-products';
import { askGuest, tellGuest } from '../../../core/facade/alerts';
import { OpenHandoffs, openHandoffs } from '../../../core/handoff/open-handoffs';
import { TimingService } from '../../../core/handoff/timing.service';
import { HANDOFF_NAMES } from '../../../core/i18n/handoff-names';
import { HandoffMode } from '../../../core/models/basket-mode';
import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { PageWork } from '../../../core/shell/page-visit';
import { SeoService } from '../../../core/shell/seo.service';
import { ProductImpressionEvent } from '../../../core/state/event.models';
import { orderingFailure } from '../../../core/util/ordering-failure';
import { Environment } from '../../settings/environment';
import { CustomTimeSelectionComponent } from '../../shared/custom-time-selection.component';
import { ErrorWordingService } from '../../facade/error-wording.service';
import { BagActivityService } from '../../shared/order-flow/bag-activity.service';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { wideWindow } from '../../shared/wide-window';
import { DisruptiveUpsellService } from '../upsell/disruptive-upsell.service';

const ADD_SUGGESTED = 'user_initiated: Add to bag on passive upsell in bag';
const DELIVERY_SEARCH = '/order/action/delivery';
/** What a closed hand-off gives way to, the first that is open. */
export const PICKUP_MODES: HandoffMode[] = ['pickup', 'curbside', 'drivethru'];
/** By then an alert has opened that tells why the bag is gone. */
const REASON_MS = 500;
const TOAST_MS = 5000;
const SETTLED_MS = 1000;

/** First layer of the bag page: it follows the basket, keeps the hand-off possible, and suggests a little more. */
@Directive()
export abstract class CustomBagFrameBase extends BagPageBase {
  override readonly environment = Environment;
  readonly selectedMenu = signal<Menu | null>(null);
  protected readonly bagLoad = new PageWork(this.visit, switchMap);
  protected readonly menuLoad = new PageWork(this.visit, switchMap);
  readonly authentication = toSignal(this.selectors.authentication);
  readonly loyaltyPoints = toSignal(this.selectors.loyaltyPoints.pipe(map((loyalty) => loyalty?.currentPoints ?? 0)));
  readonly showRewardsToast = signal(false);
  /** The page has settled: the guest has seen her order, and may be shown what else there is. */
  readonly pageLoaded = signal(false);

  /** The mode that is marked as chosen; all deliveries are one to the guest. */
  readonly handoffMode = signal<HandoffMode | null>(null);
  readonly handoffs = signal<OpenHandoffs>({});
  readonly isDeliveryOpen = computed(() => !!this.handoffs().dispatch || !!this.handoffs().delivery);

  /** Of the two time pickers, one for each layout, only the one in view acts by itself. */
  private readonly isWide = wideWindow();
  readonly inMobileView = computed(() => !this.isWide());
  protected readonly timePickers = viewChildren(CustomTimeSelectionComponent);
  protected readonly timePickerElements = viewChildren<CustomTimeSelectionComponent, ElementRef<HTMLElement>>(
    CustomTimeSelectionComponent,
    { read: ElementRef },
  );

  protected readonly router = inject(Router);
  protected readonly timing = inject(TimingService);
  protected readonly traces = inject(PerformanceTraces);
  protected readonly wording = inject(ErrorWordingService);
  protected readonly orderFlow = inject(OrderFlowService);
  protected readonly route = inject(ActivatedRoute);
  private readonly seo = inject(SeoService);
  private readonly upsell = inject(DisruptiveUpsellService);
  private readonly bagActivity = inject(BagActivityService);
  private readonly toasts = new Subject<void>();

  private isEventTriggered = false;
  /** The basket without lines that has been read once more since the page was entered. */
  private rereadBasket?: string;
  /** A closed hand-off has been dealt with. Nobody is asked, or told, the same thing at each change of the bag. */
  protected handoffIsSettled = false;

  ionViewWillEnter(): void {
    this.isEventTriggered = false;
    this.rereadBasket = undefined;
    this.handoffIsSettled = false;
    this.paused.next(false);
    this.seo.addSeoData(this.route);
    this.setCartPageViewed();

    const { basket, selectedLocation, authentication, openAlert } = this.selectors;
    const order = combineLatest([basket, selectedLocation]);
    this.visit.follow(this.paused.pipe(switchMap((isPaused) => (isPaused ? EMPTY : order))), (now) =>
      this.show(...now),
    );
    this.visit.follow(
      basket.pipe(
        filter((now) => !!now?.isDelivery()),
        take(1),
      ),
      () => ignore(this.tipService.applyDefaultTip()),
    );
    // A bag that has ended, by the clock or on another device, is left as soon as the guest has read why.
    const isOver = combineLatest([basket, openAlert, this.paused]).pipe(
      debounceTime(REASON_MS),
      filter((reasonsToStay) => !reasonsToStay.some(Boolean)),
    );
    this.visit.follow(isOver, () => this.router.navigateByUrl('/'));
    // Each refresh of a member's token stores her anew.
    const isMember = authentication.pipe(map(Boolean), distinctUntilChanged());
    this.visit.follow(isMember.pipe(filter(Boolean)), () => this.welcomeMember());
    this.visit.follow(this.toasts.pipe(switchMap(() => timer(TOAST_MS))), () => {
      this.closeRewardsToast();
      this.handleDisruptiveUpsell();
    });
    this.handleDisruptiveUpsell();
  }

  ionViewDidEnter(): void {
    this.bagActivity.setActivity(true);
    this.visit.after(SETTLED_MS, () => this.pageLoaded.set(true));
    this.actions.setRedirect('/order/my-bag');
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.bagActivity.setActivity(false);
    this.pageLoaded.set(false);
    this.closeRewardsToast();
  }

  /** Looks again at what is open, and finds another way for a hand-off that has closed. */
  getHandoffAvailability(): void {
    const [basket, location] = [this.basket(), this.selectedLocation()];
    if (!location) return;
    const open = openHandoffs(location, this.timing, basket);
    this.handoffs.set(open);
    if (!basket || open[basket.deliverymode] !== false || this.handoffIsSettled) return;
    const other = PICKUP_MODES.find((mode) => open[mode]);
    if (!other && basket.isInHouseDelivery()) return;
    this.handoffIsSettled = true;
    if (!other) void this.leaveClosedRestaurant();
    else if (basket.isDelivery()) void this.offerPickup(other, location);
    else void this.setHandoffInBasket(other);
  }

  handoffChange(mode: HandoffMode): Promise<void> {
    this.handoffMode.set(mode);
    return this.setHandoffInBasket(mode);
  }

  /** A delivery begins with its address. */
  async setHandoffInBasket(mode: HandoffMode): Promise<void> {
    if (mode === 'delivery') return void this.router.navigateByUrl(DELIVERY_SEARCH);
    const change = this.changeHandoff(mode);
    this.initBusyLoader(change);
    return change;
  }

  formatHandoffMode(mode: HandoffMode): string {
    const label = HANDOFF_NAMES.bag[mode];
    return label ? this.text(label) : 'Error Handoff Mode Incorrect';
  }

  initializeCrossells(): void {
    const shown = this.crosssells();
    const products = suggestedProducts(this.basket()?.crosssell ?? [], shown, Environment.crossSellMaxProducts);
    this.crosssells.set(products);
    if (!products.length || this.isEventTriggered || !this.suggestsProducts()) return;
    this.isEventTriggered = true;
    const list = ProductImpressionEvent.RECOMMENDED;
    this.events.productImpression(
      products.map((categoryProduct, position) => new ProductImpressionEvent({ categoryProduct, position, list })),
    );
  }

  /** A suggested product is on its way into the bag. */
  crosssellLoading(promise: Promise<unknown>): void {
    this.traces.time(ADD_SUGGESTED, promise);
  }

  showToast(): void {
    this.showRewardsToast.set(true);
    this.toasts.next();
  }

  closeRewardsToast(): void {
    this.showRewardsToast.set(false);
  }

  /** Gives the guest a moment before something is proposed, unless a reward has brought her here. */
  handleDisruptiveUpsell(): void {
    if (this.showRewardsToast() || this.route.snapshot.queryParamMap.get('rewardFlowId')) return;
    this.visit.after(Environment.isMobileApp ? 5000 : 2000, () => ignore(this.showDisruptiveUpsell()));
  }

  async showDisruptiveUpsell(): Promise<void> {
    const [basket, location] = [this.basket(), this.selectedLocation()];
    if (!basket || !location || !this.mayPropose()) return;
    const { data } = await this.upsell.showModal(basket, location, () => this.mayPropose());
    if (data && typeof data === 'object' && 'loadingPromise' in data) {
      this.initBusyLoader(data.loadingPromise as Promise<unknown>);
    }
  }

  /** Nothing is proposed over what the guest has just done. */
  protected mayPropose(): boolean {
    return !this.paused.value && !this.showRewardsToast();
  }

  protected suggestsProducts(): boolean {
    return true;
  }

  protected loadRewards(): Promise<void> {
    return this.actions.getRewards();
  }

  protected timePicker(): CustomTimeSelectionComponent | undefined {
    return this.timePickers().find((picker) => picker.inView());
  }

  /** Says why the order can't go on as it is. */
  protected explain(failure: unknown): void {
    const { num, message } = orderingFailure(failure);
    void tellGuest(this.actions, {
      title: 'Oops!',
      text: this.wording.getErrorMessage(num, message),
      button: this.text('Common.Labels.Okay'),
      ionAlert: true,
    });
  }

  /** Tries again to get the lines and the menu that describes them. */
  protected loadItems(): void {
    this.readBasket();
    this.loadMenu();
  }

  /** An emptied store doesn't take the bag away from under the guest's eyes. */
  private show(basket: Basket | null | undefined, location: Restaurant | null | undefined): void {
    if (basket) this.basket.set(basket);
    const shown = this.basket();
    if (!shown) return;
    this.handoffMode.set(modeFor(shown));
    this.selectedLocation.set(shown.restaurant ?? location);
    this.getHandoffAvailability();
    this.loadMenu();
    this.initializeCrossells();
    if (shown.products.length || this.rereadBasket === shown.id) return;
    // Another device may have filled the bag, or the order may be gone.
    this.rereadBasket = shown.id;
    this.readBasket();
  }

  private readBasket(): void {
    this.bagLoad.begin(async () => {
      if (!(await this.actions.getBasket())) throw new Error('The bag could not be read.');
    });
  }

  private loadMenu(): void {
    const location = this.selectedLocation();
    this.menuLoad.begin(async () => {
      if (location) this.selectedMenu.set(location.menu ?? (await this.actions.getMenu(location)).payload);
    });
  }

  private welcomeMember(): void {
    // Each keeps its own failure; the page shows what there is.
    for (const list of [this.actions.getFavoriteOrders(), this.loadRewards(), this.actions.getWalletRewards()]) {
      ignore(list);
    }
    ignore(this.orderFlow.checkRewardValidity());
  }

  private async changeHandoff(mode: HandoffMode): Promise<void> {
    try {
      await this.actions.setDeliveryMode(mode);
      this.handoffIsSettled = false;
    } catch (failure) {
      this.handoffMode.set(modeFor(this.basket()));
      return this.explain(failure);
    }
    await this.timePicker()
      ?.adjustHoursFromDeliveryModeSelection()
      .catch(() => undefined);
  }

  private async offerPickup(mode: HandoffMode, { streetaddress }: Restaurant): Promise<void> {
    const isWelcome = await askGuest(this.actions, {
      title: 'Pick Up Instead?',
      text: `Delivery is closed right now. You can pick up your order at ${streetaddress}.`,
      button: this.text('Common.Labels.pick_up'),
      closeButton: 'Keep Delivery',
      ionAlert: false,
    });
    if (isWelcome) await this.setHandoffInBasket(mode);
  }

  private async leaveClosedRestaurant(): Promise<void> {
    await tellGuest(this.actions, {
      title: this.text('Error.something_wrong'),
      text: 'This location is not available for ordering at this time',
      button: this.text('Common.Labels.Okay'),
    });
    await this.router.navigateByUrl('/');
  }
}

function modeFor(basket?: Basket | null): HandoffMode | null {
  return basket?.isDelivery() ? 'delivery' : (basket?.deliverymode ?? null);
}

/** For what goes on at the side of the page: its failure is kept, or told, by whoever does it. */
function ignore(work: Promise<unknown>): void {
  work.catch(() => undefined);
}
