import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  afterRenderEffect,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, combineLatest, debounceTime, distinctUntilChanged, filter, map, switchMap } from 'rxjs';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { BagPageBase } from '../../../core/bag/bag-page.base';
import { tellGuest } from '../../../core/facade/alerts';
import { Basket } from '../../../core/models/basket.model';
import { initialCategory } from '../../../core/models/menu-lookups';
import { Menu } from '../../../core/models/menu.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { PageWork } from '../../../core/shell/page-visit';
import { renderNow } from '../../../core/shell/render-now';
import { SeoService } from '../../../core/shell/seo.service';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { orderingFailure } from '../../../core/util/ordering-failure';
import { ErrorWordingService } from '../../facade/error-wording.service';
import { Environment } from '../../settings/environment';
import { crampedWindow } from '../../shared/cramped-window';
import { CustomDefaultProductCardComponent } from '../../shared/custom-default-product-card.component';
import { CustomTimeSelectionComponent } from '../../shared/custom-time-selection.component';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { CustomLoyaltySignupCardComponent } from '../../shared/loyalty-signup-card/custom-loyalty-signup-card.component';
import { NoticeComponent } from '../../shared/notice.component';
import { BagActivityService } from '../../shared/order-flow/bag-activity.service';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PagerComponent } from '../../shared/pager.component';
import { restOfPage } from '../../shared/rest-of-page';
import { wideWindow } from '../../shared/wide-window';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomBasketCardComponent } from '../basket-card/custom-basket-card.component';
import { CostSummaryComponent } from '../cost-summary/cost-summary.component';
import { OrderHandoffComponent } from '../order-handoff.component';
import { OrderTotalComponent } from '../order-total.component';
import { ADD_ITEMS } from '../pending-offer.service';
import { BagCheckout } from './bag-checkout';
import { BagHandoff } from './bag-handoff';
import { BagRewards } from './bag-rewards';
import { BagSuggestions } from './bag-suggestions';
import { CommaSeparatedPipe } from './comma-separated.pipe';
import { CustomTipComponent } from './custom-tip.component';
import { HideDineInForWebPipe } from './hide-dine-in-for-web.pipe';
import { RewardCostToastComponent } from './reward-cost-toast.component';
import { RewardListComponent } from './reward-list.component';

/** Time that the alert about a removed basket needs to open. */
const REASON_MS = 500;
const SETTLED_MS = 1000;

/** The bag: items, hand-off, time and costs. Its larger duties are in classes of their own. */
@Component({
  selector: 'app-custom-bag',
  templateUrl: './custom-bag.component.html',
  styleUrls: ['../order-side.css', './custom-bag.component.css'],
  imports: [
    BusyDirective,
    CommaSeparatedPipe,
    CostSummaryComponent,
    CustomBasketCardComponent,
    CustomDefaultProductCardComponent,
    CustomFooterComponent,
    CustomLoyaltySignupCardComponent,
    CustomTimeSelectionComponent,
    CustomTipComponent,
    FailedLoadComponent,
    Ga4EventDirective,
    HideDineInForWebPipe,
    IonContent,
    NgTemplateOutlet,
    NoticeComponent,
    OrderHandoffComponent,
    OrderTotalComponent,
    PagerComponent,
    RewardCostToastComponent,
    RewardListComponent,
    RouterLink,
    SlidesComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomBagComponent extends BagPageBase {
  override readonly environment = Environment;
  readonly selectedMenu = signal<Menu | null>(null);
  readonly authentication = toSignal(this.selectors.authentication);
  /** Whether the page was open for a moment, so that suggestions may appear. */
  readonly pageLoaded = signal(false);
  protected readonly addItems = ADD_ITEMS;
  readonly menuLink = computed(() => {
    const category = initialCategory(this.selectedMenu(), this.basket());
    return category && ['/location', this.selectedLocation()?.slug, 'menu', category.slug];
  });

  readonly handoff = new BagHandoff(this);
  readonly checkout = new BagCheckout(this);
  readonly rewards = new BagRewards(this);
  readonly suggestions = new BagSuggestions(this);

  private readonly isWide = wideWindow();
  protected readonly inMobileView = computed(() => !this.isWide());
  protected readonly isCramped = crampedWindow();
  protected readonly hasRest = restOfPage();
  readonly timePicker = viewChild(CustomTimeSelectionComponent);
  private readonly timePickerElement = viewChild<CustomTimeSelectionComponent, ElementRef<HTMLElement>>(
    CustomTimeSelectionComponent,
    { read: ElementRef },
  );
  private readonly content = viewChild(IonContent);
  private readonly emptyNote = viewChild<string, ElementRef<HTMLElement>>('empty', { read: ElementRef });
  private readonly slides = viewChild<string, ElementRef<HTMLElement>>('slides', { read: ElementRef });

  protected readonly bagLoad = new PageWork(this.visit, switchMap);
  protected readonly menuLoad = new PageWork(this.visit, switchMap);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly seo = inject(SeoService);
  private readonly wording = inject(ErrorWordingService);
  private readonly orderFlow = inject(OrderFlowService);
  private readonly render = renderNow();
  private readonly bagActivity = inject(BagActivityService);
  /** Id of the basket that was loaded again during this visit. */
  private rereadBasket?: string;

  constructor() {
    super();
    let wasFilled = false;
    afterRenderEffect(() => {
      // The removed last line may have had the focus, and the guest may be far down the page.
      const note = wasFilled && this.emptyNote();
      if (note) {
        note.nativeElement.focus({ preventScroll: true });
        void this.content()?.scrollToTop();
      }
      wasFilled = !!this.basket()?.products.length;
    });
    const injector = inject(Injector);
    effect(() => {
      this.crosssells();
      const slides = untracked(this.slides)?.nativeElement;
      if (!slides?.contains(document.activeElement)) return;
      // An added product may no longer be suggested. Then its button has lost the focus.
      const stay = () => slides.contains(document.activeElement) || slides.focus({ preventScroll: true });
      afterNextRender(stay, { injector });
    });
  }

  ionViewWillEnter(): void {
    this.visit.begin();
    this.rereadBasket = undefined;
    this.checkout.enter();
    this.seo.addSeoData(this.route);
    this.setCartPageViewed();
    this.handoff.enter();
    this.rewards.enter();
    this.suggestions.enter();
    // Call `followBag` last, because it shows the stored bag at once, and needs the parts.
    this.followBag();
    this.render();
  }

  ionViewDidEnter(): void {
    this.bagActivity.setActivity(true);
    this.visit.after(SETTLED_MS, () => this.pageLoaded.set(true));
    this.actions.setRedirect('/order/my-bag');
    // Apply the offer only now, because it may open a dialog or another page.
    this.rewards.applyPendingOffer();
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.bagActivity.setActivity(false);
    this.pageLoaded.set(false);
    this.rewards.leave();
  }

  /** Shows the choice of the time, and focuses its last control: the time, or "Later" if there are no times yet. */
  scrollToTime(): void {
    const picker = this.timePickerElement()?.nativeElement;
    picker?.scrollIntoView({ block: 'center' });
    const controls = picker?.querySelectorAll<HTMLElement>(':is(input, select, button):enabled');
    controls?.[controls.length - 1]?.focus({ preventScroll: true });
  }

  /** Shows the failure in an alert. */
  explain(failure: unknown): void {
    const { num, message } = orderingFailure(failure);
    void tellGuest(this.actions, {
      failure,
      title: 'Oops!',
      text: this.wording.getErrorMessage(num, message),
      button: this.text('Common.Labels.Okay'),
      ionAlert: true,
    });
  }

  private followBag(): void {
    const { basket, selectedLocation, authentication, openAlert } = this.selectors;
    const order = combineLatest([basket, selectedLocation]);
    this.visit.follow(this.paused.pipe(switchMap((isPaused) => (isPaused ? EMPTY : order))), (now) =>
      this.show(...now),
    );
    // Leave the page if the basket is gone, but not while an alert shows the reason.
    const isOver = combineLatest([basket, openAlert, this.paused]).pipe(
      debounceTime(REASON_MS),
      filter((reasonsToStay) => !reasonsToStay.some(Boolean)),
    );
    this.visit.follow(isOver, () => this.router.navigateByUrl('/'));
    // A token refresh emits the same member again.
    const isMember = authentication.pipe(map(Boolean), distinctUntilChanged());
    this.visit.follow(isMember.pipe(filter(Boolean)), () => this.welcomeMember());
  }

  /** Keeps showing the last basket, even if it was removed from the state. */
  private show(basket: Basket | null | undefined, location: Restaurant | null | undefined): void {
    if (basket) this.basket.set(basket);
    const shown = this.basket();
    if (!shown) return;
    this.selectedLocation.set(shown.restaurant ?? location);
    this.handoff.getHandoffAvailability();
    this.loadMenu();
    this.suggestions.initializeCrossells();
    const isKnown = shown.products.length && !this.actions.isBasketUnsure();
    if (isKnown || this.rereadBasket === shown.id) return;
    // The platform's basket may be different, or already ordered.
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
    for (const list of [this.actions.getFavoriteOrders(), this.rewards.load(), this.actions.getWalletRewards()]) {
      ignore(list);
    }
    ignore(this.orderFlow.checkRewardValidity());
  }
}

/** Ignores a failure, because the bag works without the result. */
function ignore(work: Promise<unknown>): void {
  work.catch(() => undefined);
}
