import { Directive, OnDestroy, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { Basket } from '../models/basket.model';
import { isMissingDetail } from '../models/curbside-field';
import { OloReward } from '../models/olo-reward.model';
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
import { SuggestionCards } from './suggestion-cards';
import { TipService } from './tip.service';

const ASAP_PAUSE_MINUTES = 15;

@Directive()
export abstract class BagPageBase implements OnDestroy {
  readonly environment = CoreEnvironment;
  readonly basket = signal<Basket | null | undefined>(null);
  readonly selectedLocation = signal<Restaurant | null | undefined>(null);
  readonly suggestionCards = new SuggestionCards();
  readonly crosssells = this.suggestionCards.products;
  /** The promise that the page's overlay waits for. */
  readonly busyLoader = signal<Busy>(null);
  readonly softKeyboardVisible = toSignal(inject(NativeShellService).keyboardOpen);
  /** While `true`, `basket` and `selectedLocation` aren't updated. */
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
    this.suggestionCards.clear();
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

  /** Checks the minimum subtotal of a delivery, if the brand requires it. `error` is the text for the guest. */
  totalMeetsRequirements(): { valid: boolean; error?: string } {
    const { basket } = this.state();
    const min = (basket?.restaurant ?? this.selectedLocation())?.minimumdeliveryorder;
    const isEnough =
      !CoreEnvironment.validateMinimumDelivery || !basket?.isDelivery() || !min || basket.subtotal >= min;
    if (isEnough) return { valid: true };
    return { valid: false, error: this.text('Error.total_does_not_meet_requirement', { min }) };
  }

  /** Returns `false` if a delivery must be scheduled, but has no chosen time. */
  checkDeliveryTimeValidity(): boolean {
    const { basket } = this.state();
    return !CoreEnvironment.deliveryMustBeAdvance || !basket?.isInHouseDelivery() || !basket.inASAPMode();
  }

  /** Whether the required details of the guest's car are complete. */
  customFieldsComplete(): boolean {
    return !this.state().basket?.customfields?.some(isMissingDetail);
  }

  /** If the kitchen is full, stores until when ASAP orders are paused. */
  checkErrorNumber(num: number | null): void {
    const { basket } = this.state();
    if (num !== RefusalNumber.KitchenFull || !basket) return;
    this.actions.setOrderVolumeErrorMoment(basket.getTimeWanted().add(ASAP_PAUSE_MINUTES, 'minute'));
  }

  async removeReward(reward: OloReward): Promise<void> {
    const applied = this.findReward(reward);
    if (applied) await this.actions.removeReward(applied);
  }

  rewardIsApplied(reward: OloReward): boolean {
    return !!this.findReward(reward);
  }

  /** Returns the basket's record of the reward; `undefined` if it isn't applied. */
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

  /** Applies a reward to the basket, or removes it. */
  async selectReward(reward: OloReward): Promise<void> {
    if (this.rewardIsApplied(reward)) await this.removeReward(reward);
    else await this.actions.applyReward(reward);
  }
}
