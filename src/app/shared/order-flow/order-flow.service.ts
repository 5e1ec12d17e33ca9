import { Injectable, OnDestroy, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Subscription, combineLatest } from 'rxjs';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Basket } from '../../../core/models/basket.model';
import { firstShown } from '../../../core/models/menu-lookups';
import { OloReward } from '../../../core/models/olo-reward.model';
import { LoyaltyReward } from '../../../core/models/reward';
import { Modals } from '../../../core/shell/modals';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import type { StartNewOrderAnswer } from './start-new-order-modal.component';

const newOrderDialog = () =>
  import('./start-new-order-modal.component').then((file) => file.StartNewOrderModalComponent);

/** The fields by which the loyalty program names what it offers. */
interface LoyaltyEntry {
  reward_id?: number | string;
  redeemable_id?: number | string;
  points_required_to_redeem?: number;
}

/** Keeps an order sound around the bag: no reward that has lapsed or is too dear, no new order on top of a forgotten one. */
@Injectable({ providedIn: 'root' })
export class OrderFlowService implements OnDestroy {
  private readonly selectors = inject(AppStateSelectors);
  private readonly actions = inject(AppStateActions);
  private readonly modals = new Modals();
  private readonly router = inject(Router);
  private watch?: Subscription;
  /** The newest check. They run one after another, so that a reward is taken off, and told of, only once. */
  private check = Promise.resolve(false);

  /**
   * Takes rewards off the basket that the loyalty program no longer knows, or the member can no longer pay, now and after
   * each later change. Completes when the basket of this moment has been checked, with true when something was taken off:
   * the total is then another one.
   */
  checkRewardValidity(): Promise<boolean> {
    this.stopRewardChecks();
    this.watch = combineLatest([this.selectors.basket, this.selectors.punchhUser]).subscribe(() => {
      this.check = this.check.then(() => this.removeInvalidRewards());
    });
    return this.check;
  }

  /** Lets the basket be, as an order under way needs it. The next `checkRewardValidity` watches again. */
  stopRewardChecks(): void {
    this.watch?.unsubscribe();
    this.watch = undefined;
  }

  ngOnDestroy(): void {
    this.stopRewardChecks();
  }

  /** For a guest who asks for a new order: what is in the bag already may be continued or dropped. */
  async startNewOrder(): Promise<void> {
    const { basket } = this.selectors.now();
    if (!basket?.isFilled()) return this.navigateToLocationSearch();
    const answer = await this.modals.ask<StartNewOrderAnswer>(newOrderDialog, {
      label: 'Start new order?',
      cssClass: 'dialog',
      backdropDismiss: false,
    });
    if (answer?.continue) return this.navigateToMenu(basket);
    if (!answer?.startNewOrder) return;
    try {
      await this.removeRewards(basket.appliedrewards ?? []);
      await this.cleanBasketItems(basket);
    } catch (failure) {
      return void tellGuest(this.actions, { failure });
    }
    await this.navigateToLocationSearch();
  }

  async removeRewards(rewards: LoyaltyReward[]): Promise<void> {
    await Promise.all(rewards.map((reward) => this.actions.removeReward(reward)));
  }

  async cleanBasketItems({ products }: Basket): Promise<void> {
    for (const line of products) await this.actions.deleteFromBasket(line);
  }

  async navigateToMenu(basket: Basket): Promise<void> {
    // A basket from storage comes without its restaurant.
    const { slug, menu } = basket.restaurant ?? this.selectors.now().selectedLocation ?? {};
    const category = firstShown(menu, basket);
    await this.router.navigate(['/location', slug, 'menu', category?.slug].filter((part) => !!part));
  }

  async navigateToLocationSearch(): Promise<void> {
    await this.router.navigateByUrl('/');
  }

  private async removeInvalidRewards(): Promise<boolean> {
    const { basket, punchhUser } = this.selectors.now();
    const applied = basket?.appliedrewards ?? [];
    // Without the member's balance the wallet is empty, whatever she owns.
    if (!applied.length || !punchhUser?.balance) return false;
    // An unanswered question is no reason to take something away.
    const points = punchhUser.balance.account_balance?.redeemable_points;
    if (await this.isAnyGood(applied, points).catch(() => true)) return false;
    const removals = await Promise.allSettled(applied.map((reward) => this.actions.removeReward(reward)));
    if (!removals.some(({ status }) => status === 'fulfilled')) return false;
    const text = 'One or more of your rewards is no longer valid, and has been removed from your bag.';
    void tellGuest(this.actions, { title: 'Oops!', text, button: 'Okay', hasCloseButton: true });
    return true;
  }

  /** One reward that the program knows, and that her points can pay for, keeps them all. */
  private async isAnyGood(applied: OloReward[], points = Infinity): Promise<boolean> {
    const wallet = (await this.actions.getLoyaltyRewards()) as LoyaltyEntry[] | null;
    if (applied.some(({ externalreference }) => names(wallet, 'reward_id', externalreference))) return true;
    const { payload } = (await this.actions.getPurchasableRewards()) as { payload?: LoyaltyEntry[] | null };
    const affordable = payload?.filter(({ points_required_to_redeem: price = 0 }) => price <= points);
    return applied.some(({ reference }) => names(affordable, 'redeemable_id', reference));
  }
}

/** The two sides write the same number in different types. */
function names(entries: LoyaltyEntry[] | null | undefined, key: keyof LoyaltyEntry, id?: string): boolean {
  return id != null && !!entries?.some((entry) => String(entry[key]) === String(id));
}
