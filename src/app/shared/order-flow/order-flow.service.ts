import { Injectable, OnDestroy, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Subscription, combineLatest } from 'rxjs';
import { MemberSession } from '../../../core/api/member-session.service';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Basket } from '../../../core/models/basket.model';
import { initialCategory } from '../../../core/models/menu-lookups';
import { OloReward } from '../../../core/models/olo-reward.model';
import { LoyaltyReward } from '../../../core/models/reward';
import { Modals } from '../../../core/shell/modals';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import type { StartNewOrderAnswer } from './start-new-order-modal.component';

const newOrderDialog = () =>
  import('./start-new-order-modal.component').then((file) => file.StartNewOrderModalComponent);

/** The needed fields of a reward in the loyalty program. */
interface LoyaltyEntry {
  reward_id?: number | string;
  redeemable_id?: number | string;
  points_required_to_redeem?: number;
}

/** Checks the rewards in the bag, and asks before a new order replaces an open one. */
@Injectable({ providedIn: 'root' })
export class OrderFlowService implements OnDestroy {
  private readonly selectors = inject(AppStateSelectors);
  private readonly actions = inject(AppStateActions);
  private readonly session = inject(MemberSession);
  private readonly modals = new Modals();
  private readonly router = inject(Router);
  private watch?: Subscription;
  /** The latest check. Checks run one after the other, so that each reward is removed and reported only once. */
  private check = Promise.resolve(false);

  /**
   * Removes the rewards in the bag if the member can no longer use any of them, now and after each later change.
   * Resolves after the current basket was checked. `true` means that the total has changed, because rewards were
   * removed.
   */
  checkRewardValidity(): Promise<boolean> {
    this.stopRewardChecks();
    this.watch = combineLatest([this.selectors.basket, this.selectors.punchhUser]).subscribe(() => {
      this.check = this.check.then(() => this.removeInvalidRewards());
    });
    return this.check;
  }

  /** Stops the checks, because the basket mustn't change while it is ordered. `checkRewardValidity` restarts them. */
  stopRewardChecks(): void {
    this.watch?.unsubscribe();
    this.watch = undefined;
  }

  ngOnDestroy(): void {
    this.stopRewardChecks();
  }

  /** Starts a new order. If the bag has items, first asks whether to continue with them or to remove them. */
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
    // A basket from storage has no restaurant.
    const { slug, menu } = basket.restaurant ?? this.selectors.now().selectedLocation ?? {};
    const category = initialCategory(menu, basket);
    await this.router.navigate(['/location', slug, 'menu', category?.slug].filter((part) => !!part));
  }

  async navigateToLocationSearch(): Promise<void> {
    await this.router.navigateByUrl('/');
  }

  private async removeInvalidRewards(): Promise<boolean> {
    const { basket, punchhUser } = this.selectors.now();
    const applied = basket?.appliedrewards ?? [];
    // Before the member's balance is loaded, the list of rewards is empty.
    if (!applied.length || !punchhUser?.balance) return false;
    // If the check fails, keep the rewards.
    const points = punchhUser.balance.account_balance?.redeemable_points;
    if (await this.isAnyValid(applied, points).catch(() => true)) return false;
    const remove = () => Promise.allSettled(applied.map((reward) => this.actions.removeReward(reward)));
    const isAnyRemoved = await this.session.ifSameSession(remove, (removals) =>
      removals.some(({ status }) => status === 'fulfilled'),
    );
    if (!isAnyRemoved) return false;
    const text = 'One or more of your rewards is no longer valid, and has been removed from your bag.';
    void tellGuest(this.actions, { title: 'Oops!', text, button: 'Okay', hasCloseButton: true });
    return true;
  }

  /** Whether at least one of the applied rewards is valid and affordable. Then all of them are kept. */
  private async isAnyValid(applied: OloReward[], points = Infinity): Promise<boolean> {
    const wallet = (await this.actions.getLoyaltyRewards()) as LoyaltyEntry[] | null;
    if (applied.some(({ externalreference }) => containsId(wallet, 'reward_id', externalreference))) return true;
    const { payload } = (await this.actions.getPurchasableRewards()) as { payload?: LoyaltyEntry[] | null };
    const affordable = payload?.filter(({ points_required_to_redeem: price = 0 }) => price <= points);
    return applied.some(({ reference }) => containsId(affordable, 'redeemable_id', reference));
  }
}

/** Compares ids as text, because the platform and the program use different types. */
function containsId(entries: LoyaltyEntry[] | null | undefined, key: keyof LoyaltyEntry, id?: string): boolean {
  return id != null && !!entries?.some((entry) => String(entry[key]) === String(id));
}
