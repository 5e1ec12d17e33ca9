import { Directive, OnDestroy, Signal, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { distinctUntilChanged, map } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Question } from '../facade/alerts';
import { OrderRelease } from '../facade/order-release.service';
import { HANDOFF_WORDS } from '../i18n/handoff-names';
import { texts } from '../i18n/texts';
import { LastSessionOrder } from '../models/last-session-order.model';
import { isStartedOrOver } from '../models/order-status';
import { Order } from '../models/order.model';
import { MemberOrderBase } from '../orders/member-order.base';
import { CoreEnvironment } from '../settings/core-environment';
import { PageVisit } from '../shell/page-visit';
import { renderNow } from '../shell/render-now';
import { SeoService } from '../shell/seo.service';
import { matchFieldValidator } from '../util/form.validators';
import { SECOND } from '../util/within';

/**
 * The page about the last order. The device stores what was ordered. The current state is loaded from the platform each
 * time the guest opens the page.
 */
@Directive()
export abstract class OrderConfirmationBase extends MemberOrderBase implements OnDestroy {
  readonly environment = CoreEnvironment;

  protected readonly state = this.selectors.now;
  protected readonly text = texts();
  protected readonly visit = new PageVisit();
  private readonly ordering = inject(OloOrderingService);
  private readonly release = inject(OrderRelease);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly render = renderNow();
  private readings = 0;
  /** Responses to requests with a lower number are ignored. */
  private shown = 0;

  private readonly placed = toSignal(
    this.selectors.lastSessionOrder.pipe(map((last) => (last ? new LastSessionOrder(last) : null))),
    { requireSync: true },
  );
  readonly basket = computed(() => this.placed()?.basket ?? null);
  readonly paymentData = computed(() => this.placed()?.paymentData ?? null);
  readonly tip = computed(() =>
    (this.paymentData()?.billingaccounts ?? []).reduce((sum, { tipportion }) => sum + tipportion, 0),
  );

  /** The last known state of the order; `null` until loaded. */
  readonly orderResponse = signal<Order | null>(null);
  readonly order = this.orderResponse;
  readonly location = computed(() => this.orderResponse()?.restaurant ?? null);
  readonly menu = computed(() => this.location()?.menu ?? null);
  /** Set if the app couldn't start the order in the kitchen so far. It may retry later. */
  readonly missed = computed(() => {
    const order = this.orderResponse();
    return order && !isStartedOrOver(order) ? this.release.missed()[order.id] : undefined;
  });
  readonly inLaterMode = computed(() => !!this.orderResponse()?.inLaterMode());

  readonly deliveryModeTimeMessage = ofOrder(this.orderResponse, (order) => HANDOFF_WORDS.time[order.deliverymode]);
  readonly deliveryModeLocationMessage = ofOrder(this.orderResponse, (order) => this.orders.getHandoffType(order));
  readonly handoffInstructions = ofOrder(this.orderResponse, (order) => this.orders.findHandoffInstructions(order));
  readonly waitTimeLabel = ofOrder(this.orderResponse, (order) => this.orders.timeTilReady(order, true));

  readonly saved = this.isFavorite;

  /** For brands that let a guest create an account from the order. */
  readonly signUpForm = inject(FormBuilder).group({
    password: [null as string | null, [Validators.required, Validators.minLength(8), Validators.maxLength(25)]],
    confirmPassword: [null as string | null, [Validators.required, matchFieldValidator('password')]],
    terms: [null as boolean | null, [Validators.required, Validators.requiredTrue]],
    optIn: [true],
  });

  ionViewWillEnter(): void {
    this.visit.begin();
    this.seo.addSeoData(this.route);
    if (this.authentication() && !this.hasLoadedFavorites()) this.actions.getFavoriteOrders().catch(() => undefined);
    const orders = this.selectors.lastSessionOrder.pipe(
      map((last) => last?.orderResponse),
      distinctUntilChanged((one, other) => one?.id === other?.id),
    );
    this.visit.follow(orders, (order) => {
      // After a sign-out, the next guest must not see this order.
      if (this.orderResponse()?.id !== order?.id) this.forget();
      if (!order) return;
      if (!this.orderResponse() && this.isNew()) this.orderResponse.set(this.atRestaurant(new Order(order)));
      void this.getPriorOrderResponse(new Order(order));
    });
    this.visit.follow(this.release.released, (order) => {
      if (order.id === this.placed()?.orderResponse?.id) void this.getPriorOrderResponse(order);
    });
    this.visit.follow(this.release.givenUp, () => this.noteReading());
    this.render();
  }

  ionViewWillLeave(): void {
    // Count the order as seen, even after less than a second.
    if (this.orderResponse()) this.actions.viewedConfirmationPage();
    // Ignore responses that are still pending.
    this.shown = ++this.readings;
    this.visit.end();
  }

  ngOnDestroy(): void {
    this.visit.end();
  }

  /** Loads and shows the current state of the order. If that fails, shows `order`, which has at least its number. */
  async getPriorOrderResponse(order: Order): Promise<void> {
    const reading = ++this.readings;
    const answer = await this.ordering.order(order, this.state().authentication, true).catch(() => order);
    // A second request may run, for example after the kitchen has started the order. Keep the newer response.
    if (reading < this.shown || order.id !== this.placed()?.orderResponse?.id) return;
    this.shown = reading;
    this.orderResponse.set(this.atRestaurant(answer));
    this.noteReading();
  }

  protected override favoriteWords(): Question {
    return {
      title: CoreEnvironment.addFavoriteTitle,
      text: CoreEnvironment.addFavoriteDescription,
      button: CoreEnvironment.continueAdding,
      closeButton: CoreEnvironment.discardAdding,
      hasCloseButton: true,
    };
  }

  protected override removalWords(): Question {
    return {
      title: CoreEnvironment.deleteFavoriteTitle,
      text: CoreEnvironment.deleteFavoriteDescription,
      button: CoreEnvironment.continueDelete,
      closeButton: CoreEnvironment.discardDelete,
      ionAlert: false,
    };
  }

  /** Marks the confirmation as viewed. Waits a second, because failed requests of a closing page also lead here. */
  private noteReading(): void {
    this.visit.after(SECOND, () => this.actions.viewedConfirmationPage());
  }

  /** Whether the platform has just returned the order, so that the page can show it at once. An older one may have changed. */
  private isNew(): boolean {
    const { confirmationPageViewed, lastSessionOrder } = this.state();
    return !confirmationPageViewed && Date.now() - (lastSessionOrder?.placedAt ?? 0) < 10 * SECOND;
  }

  /** Removes the previous order from the page. */
  protected forget(): void {
    this.orderResponse.set(null);
  }

  /** Adds a missing restaurant if the app knows it, because the order's address and times need it. */
  private atRestaurant(order: Order): Order {
    if (order.restaurant) return order;
    const known = [this.state().selectedLocation, this.placed()?.basket?.restaurant];
    const restaurant = known.find((each) => each?.id === order.vendorid);
    return restaurant ? new Order({ ...order, restaurant }) : order;
  }
}

function ofOrder<T>(current: Signal<Order | null>, read: (order: Order) => T): Signal<T | null> {
  return computed(() => {
    const order = current();
    return order && read(order);
  });
}
