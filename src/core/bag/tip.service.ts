import { Injectable, computed, inject, signal } from '@angular/core';
import { BehaviorSubject, Observable, Subscription, combineLatest } from 'rxjs';
import { distinctUntilChanged, filter, take } from 'rxjs/operators';
import { GorvelCMSService } from '../api/gorvel-cms.service';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Basket } from '../models/basket.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { toUSD } from '../util/number';

/** A suggested percentage (`key`) and its amount for the current basket. */
export interface TipOption {
  key: number;
  value: number;
}

type Watched = Basket | null | undefined;

/**
 * Suggests tips and updates the basket's tip: a selected percentage follows the subtotal. The selected preset is stored
 * in the app state, so it also applies to later baskets.
 */
@Injectable({ providedIn: 'root' })
export class TipService {
  readonly setAmounts = CoreEnvironment.tipAmountDollars ?? [];
  readonly setPercentAmounts = CoreEnvironment.tipAmountPercents ?? [];
  readonly threshold = CoreEnvironment.tipThreshold ?? 0;
  readonly defaultTipKey = CoreEnvironment.tipIndexDefault ?? 0;
  readonly percentAmounts = new BehaviorSubject<TipOption[]>([]);
  /** The last basket that was handled. */
  basket?: Basket;
  /** Percentages of a restaurant, from the last successful request. */
  defaultGlobalTips?: number[];
  /** Whether the tip is being adjusted to the basket. Until then, the total isn't final. */
  readonly isAdjusting = signal(false);
  /** Whether a basket without a tip is about to get one, by default or because of an earlier choice. */
  readonly isAddingTip = computed(() => {
    if (!this.isAdjusting()) return false;
    const { basket, tipIndex } = this.selectors.now();
    if (!basket?.isFilled() || !basket.allowstip || basket.tip) return false;
    return tipIndex != null || this.isUndecided(basket);
  });

  protected readonly selectors = inject(AppStateSelectors);
  private readonly actions = inject(AppStateActions);
  private readonly content = inject(GorvelCMSService);
  private readonly logger = new Logger('TipService');
  private watch?: Subscription;

  constructor() {
    const { tipIndex, userTip, defaultTip } = this.selectors;
    combineLatest([tipIndex, userTip, defaultTip])
      .pipe(
        filter(([index, user, byDefault]) => index != null || !!user || !!byDefault || !!CoreEnvironment.tipAuto),
        take(1),
      )
      .subscribe(() => this.watchBasket());
  }

  /** Starts to follow the basket, until the app closes. */
  watchBasket(): void {
    // Ignore equal baskets. Otherwise a tip that always fails would be sent again and again.
    this.follow(
      this.selectors.basket.pipe(distinctUntilChanged((before, after) => tipTerms(before) === tipTerms(after))),
    );
  }

  /** Applies the default tip. If a tip was already decided, it stays, and the default applies to the next basket. */
  async applyDefaultTip(): Promise<void> {
    await this.applyByDefault(this.defaultTipKey);
  }

  percentage(percent: number, subtotal: number): number {
    return toUSD(subtotal * (percent / 100));
  }

  /** Whether to suggest dollars instead of percentages. With a threshold, only for a subtotal below it. */
  offersDollars(subtotal: number): boolean {
    return !CoreEnvironment.tipThresholdEnabled || subtotal < this.threshold;
  }

  /** Returns the amount of the preset with this index, if there is one. */
  getValue(index: number): number | undefined {
    if (this.offersDollars(this.basket?.subtotal ?? 0)) return this.setAmounts[index];
    return this.percentAmounts.value[index]?.value;
  }

  setTip(amount: unknown, isDefault?: boolean): Promise<void> {
    return this.actions.applyTip(null, Number(amount) || 0, isDefault);
  }

  setTipIndex(index: number | null, isDefault?: boolean): Promise<void> {
    return this.actions.applyTip(index, index === null ? null : this.getValue(index), isDefault);
  }

  async watchBasketHandleSuccess(basket: Basket): Promise<void> {
    const before = this.basket;
    this.basket = basket;
    if (before && this.crossesThreshold(before.subtotal, basket.subtotal)) {
      await this.actions.applyTip(this.defaultTipKey);
    }
    if (basket.tip > 0 && !(basket.isFilled() && basket.allowstip)) {
      // Wait until a move has ended, because a failed one restores the items and the tip.
      await this.actions.knownBasket();
      if (this.basket !== basket) return undefined;
    }
    if (basket.tip > 0 && !basket.isFilled()) return this.setTip(0, false);
    // Keep the selected preset for the next restaurant that accepts tips.
    if (!basket.allowstip) return basket.tip > 0 ? this.actions.applyTip(this.selectors.now().tipIndex, 0) : undefined;
    if (CoreEnvironment.supportsDynamicCMSTips) await this.getCMSTips(basket.vendorid);
    // A newer basket is handled separately.
    if (this.basket !== basket) return undefined;
    const percents = this.defaultGlobalTips ?? this.setPercentAmounts;
    this.percentAmounts.next(percents.map((key) => ({ key, value: this.percentage(key, basket.subtotal) })));
    return this.setTipOnReload();
  }

  /** Updates the amount of a selected preset, or applies the default tip. Keeps the guest's own amount, or no tip. */
  async setTipOnReload(): Promise<void> {
    if (!this.basket) return undefined;
    if (this.isUndecided(this.basket)) return this.applyDefaultTip();
    const { tipIndex } = this.selectors.now();
    if (tipIndex != null && this.getValue(tipIndex) !== this.basket.tip) await this.setTipIndex(tipIndex);
  }

  async getCMSTips(vendorId: number): Promise<void> {
    try {
      const { success, data } = await this.content.getCMSVendorTips(vendorId);
      if (!success || !data) return;
      const options = this.basket?.isPickup() ? data.pickup : data.delivery;
      this.defaultGlobalTips = options.map(({ key }) => Number(key));
    } catch (failure) {
      this.logger.error('The tips that the restaurant offers could not be read', failure);
    }
  }

  protected follow(baskets: Observable<Watched>): void {
    this.watch ??= baskets.pipe(filter((basket) => !!basket)).subscribe((basket) => {
      this.isAdjusting.set(true);
      this.watchBasketHandleSuccess(basket)
        // The facade stores the failure. The next change of the subtotal tries again.
        .catch((failure) => this.logger.warn('The tip could not be adjusted', failure))
        // A newer basket is still being handled.
        .finally(() => this.basket === basket && this.isAdjusting.set(false));
    });
  }

  protected async applyByDefault(index: number): Promise<void> {
    if (!this.basket) return;
    // Without an amount, the index is only stored.
    await this.actions.applyTip(index, this.isUndecided(this.basket) ? this.getValue(index) : null, true);
  }

  private isUndecided({ tip }: Basket): boolean {
    const { userTip, defaultTip } = this.selectors.now();
    return !userTip && !defaultTip && !tip;
  }

  private crossesThreshold(before: number, after: number): boolean {
    if (!CoreEnvironment.tipResetOnThresholdChange || !CoreEnvironment.tipThresholdEnabled) return false;
    return before < this.threshold !== after < this.threshold || (before === 0 && after > 0);
  }
}

/** The values of a basket that affect its tip. */
function tipTerms(basket: Watched): string {
  const { id, vendorid, deliverymode, allowstip, subtotal, tip } = basket ?? {};
  return [id, vendorid, deliverymode, allowstip, subtotal, tip].join();
}
