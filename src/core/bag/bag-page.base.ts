import { Directive, OnDestroy, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { Basket } from '../models/basket.model';
import { isMissingDetail } from '../models/curbside-field';
import { OloReward } from '../models/olo-reward.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Busy } from '../shell/busy.directive';
import { NativeShellService } from '../shell/native-shell.service';
import { PageVisit } from '../shell/page-visit';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { CartViewedEvent, TrackedProduct } from '../state/event.models';
import { RefusalNumber } from '../util/ordering-failure';
import { BagService } from './bag.service';
import { TipService } from './tip.service';

/** After an order that the kitchen could not take, ASAP rests for so many minutes. */
const KITCHEN_RESTS = 15;

/** The page on which a guest looks over the order, as far as it is the same for every brand. */
@Directive()
export abstract class BagPageBase implements OnDestroy {
  readonly environment = CoreEnvironment;
  readonly basket = signal<Basket | null | undefined>(null);
  readonly selectedLocation = signal<Restaurant | null | undefined>(null);
  readonly crosssells = signal<Product[]>([]);
  /** What the veil over the page waits for. */
  readonly busyLoader = signal<Busy>(null);
  readonly softKeyboardVisible = toSignal(inject(NativeShellService).keyboardOpen);
  /** While true the page doesn't follow the store. */
  readonly paused = new BehaviorSubject(false);
  readonly visit = new PageVisit();

  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  protected readonly actions = inject(AppStateActions);
  protected readonly events = inject(EventStateActions);
  protected readonly text = texts();
  protected readonly bagService = inject(BagService);
  protected readonly tipService = inject(TipService);

  constructor() {
    this.tipService.watchBasket();
  }

  ionViewWillLeave(): void {
    this.visit.end();
    this.crosssells.set([]);
  }

  ngOnDestroy(): void {
    this.visit.end();
  }

  initBusyLoader(work: Busy): void {
    this.busyLoader.set(work);
  }

  setCartPageViewed(): void {
    const { basket } = this.state();
    if (basket) this.events.cartViewed(new CartViewedEvent({ products: this.trackedLines(basket) }));
  }

  /** Whether a delivery is worth the way, or else why not. */
  totalMeetsRequirements(): { valid: boolean; error?: string } {
    const { basket } = this.state();
    const min = (basket?.restaurant ?? this.selectedLocation())?.minimumdeliveryorder;
    const isEnough =
      !CoreEnvironment.validateMinimumDelivery || !basket?.isDelivery() || !min || basket.subtotal >= min;
    if (isEnough) return { valid: true };
    return { valid: false, error: this.text('Error.total_does_not_meet_requirement', { min }) };
  }

  /** False for a delivery by the restaurant itself that has to be ordered ahead and is not. */
  checkDeliveryTimeValidity(): boolean {
    const { basket } = this.state();
    return !CoreEnvironment.deliveryMustBeAdvance || !basket?.isInHouseDelivery() || !basket.inASAPMode();
  }

  /** Whether the restaurant knows which car to look for. */
  customFieldsComplete(): boolean {
    return !this.state().basket?.customfields?.some(isMissingDetail);
  }

  /** Has the choice of the time hold back ASAP when the kitchen is full. */
  checkErrorNumber(num: number | null): void {
    const { basket } = this.state();
    if (num !== RefusalNumber.KitchenFull || !basket) return;
    this.actions.setOrderVolumeErrorMoment(basket.getTimeWanted().add(KITCHEN_RESTS, 'minute'));
  }

  async removeReward(reward: OloReward): Promise<void> {
    const applied = this.findReward(reward);
    if (applied) await this.actions.removeReward(applied);
  }

  rewardIsApplied(reward: OloReward): boolean {
    return !!this.findReward(reward);
  }

  /** The bag's own record of a reward that is on the order. */
  findReward({ reference }: OloReward): OloReward | undefined {
    return this.state().basket?.appliedrewards?.find((applied) => applied.reference === reference);
  }

  trackedLines({ products }: Basket): Partial<TrackedProduct>[] {
    return products.map((basketProduct) => ({
      categoryProduct: basketProduct.categoryProduct ?? this.bagService.getMenuProduct(basketProduct) ?? undefined,
      basketProduct,
    }));
  }

  // For other brands.

  /** Puts a reward into the bag, or takes it off when it is in there. */
  async selectReward(reward: OloReward): Promise<void> {
    if (this.rewardIsApplied(reward)) await this.removeReward(reward);
    else await this.actions.applyReward(reward);
  }
}
