import { Location } from '@angular/common';
import { Injector, computed, inject, runInInjectionContext, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Subject, combineLatest, filter, map, switchMap, take, timer } from 'rxjs';
import { MemberSession } from '../../../core/api/member-session.service';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { OloReward } from '../../../core/models/olo-reward.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { OnDemand } from '../../../core/shell/on-demand.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../core/state/event.models';
import { memberOwned } from '../../../core/state/member-owned';
import { connectionHelp } from '../../../core/util/connection-help';
import { RELOAD } from '../../../punchh/punchh-api.service';
import { hideBagToasts } from '../../shared/add-item-toast';
import { OfferType } from '../../shared/offers/offer-type';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { RewardGroup } from '../../shared/rewards/reward-group.model';
import { OfferName, PendingOfferService, offerInAddress } from '../pending-offer.service';
import type { CustomBagComponent } from './custom-bag.component';
import type { RewardRedemption } from './reward-redemption';
import { rewardTabs } from './reward-tabs';

const ADD_OFFER = 'user_initiated: Add offer from bag';
const BAG_PAGE = '/order/my-bag';
const TOAST_MS = 5000;

/** Shows the member's rewards and offers, and applies or removes one of them. */
export class BagRewards {
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly state = this.selectors.now;
  private readonly events = inject(EventStateActions);
  private readonly traces = inject(PerformanceTraces);
  private readonly route = inject(ActivatedRoute);
  private readonly address = inject(Location);
  private readonly injector = inject(Injector);
  private readonly session = inject(MemberSession);
  private readonly onDemand = inject(OnDemand);
  private readonly helper = inject(PunchhHelperService);
  private readonly pending = inject(PendingOfferService);

  /** The rewards that this bag accepts, grouped by price; `undefined` until loaded. */
  readonly tabs = memberOwned<RewardGroup<OloReward>[]>();
  /** `undefined` until loaded. */
  readonly loyaltyPoints = toSignal(this.selectors.loyaltyPoints.pipe(map((loyalty) => loyalty?.currentPoints)));
  readonly userAndStoreInLoyalty = computed(
    () => !!this.page.authentication() && this.helper.isUserEligibleForRewardsProgram(),
  );
  readonly storeInLoyalty = computed(
    () => !this.page.authentication() && this.helper.isStoreOfGuestEligibleForRewardsProgram(),
  );
  /** Whether the page has room for the points above the bag. Doesn't change during a visit, because the bag would move. */
  readonly hasHeadline = signal(false);
  readonly showRewardsToast = signal(false);
  /** The requested offer, until it is applied or refused. */
  readonly pendingOffer = this.pending.offer;

  private readonly canChoose = toObservable(
    computed(() => {
      const basket = this.page.basket();
      // A basket from storage has no lines yet, so the offer's items can't be found.
      const isRead = !!basket && (!basket.isFilled() || !!basket.products.length);
      return isRead && !!this.tabs() && !!this.page.selectedMenu();
    }),
  );
  private readonly toasts = new Subject<void>();
  private isChanging = false;
  /** Whether the member's rewards failed to load. */
  private isListLost = false;

  constructor(private readonly page: CustomBagComponent) {}

  enter(): void {
    const link = offerInAddress(this.route.snapshot);
    if (link) {
      this.pending.begin(link);
      // The earlier visit's list may lack this offer.
      this.tabs.set(undefined);
    }
    const mayHaveRewards = this.loyaltyPoints() !== 0 && this.tabs()?.length !== 0;
    this.hasHeadline.set(this.userAndStoreInLoyalty() && mayHaveRewards);
    const { rewards: old } = this.state();
    const lists = this.selectors.rewards.pipe(filter((list): list is OloReward[] => !!list && list !== old));
    const { visit, suggestions } = this.page;
    visit.follow(lists.pipe(switchMap((list) => this.createTabs(list))), (tabs) => this.showTabs(tabs));
    visit.follow(this.toasts.pipe(switchMap(() => timer(TOAST_MS))), () => {
      this.closeRewardsToast();
      suggestions.handleDisruptiveUpsell();
    });
  }

  leave(): void {
    this.closeRewardsToast();
  }

  /** Applies the offer of the URL, or a pending one, as soon as the basket, the menu and the rewards are loaded. */
  applyPendingOffer(): void {
    // Remove the offer from the URL. Otherwise Back or a reload would apply it again.
    if (offerInAddress(this.route.snapshot)) this.address.replaceState(BAG_PAGE);
    const offers = combineLatest([this.canChoose, this.selectors.basket]).pipe(
      map(([canChoose]) => (canChoose ? this.pending.offerToApply() : null)),
      filter((offer) => !!offer),
      take(1),
    );
    this.page.visit.follow(offers, (offer) => this.tryPending(offer));
  }

  async load(): Promise<void> {
    // Update the points, because the member may have spent them in the restaurant. The bag then checks the reward.
    if (this.state().basket?.appliedrewards?.length) {
      this.actions.getPunchhUser(null, RELOAD).catch(() => undefined);
    }
    try {
      await this.actions.getRewards();
    } catch {
      this.isListLost = true;
      if (!this.tabs()) this.showTabs([]);
    }
  }

  /** Applies the reward, or removes it if it is in the bag. */
  async onSelectReward(reward: OloReward): Promise<void> {
    if (this.page.rewardIsApplied(reward)) return this.change(() => this.takeOff(reward));
    // If the app has to reload, this URL applies the reward.
    const url = `${BAG_PAGE}?rewardFlowId=${encodeURIComponent(reward.externalreference ?? '')}`;
    await this.change(async () => (await this.redemption(url)).redeem(reward));
  }

  /** Makes one change at a time, and ignores further taps. */
  async change(step: () => Promise<void>): Promise<void> {
    if (this.isChanging || this.page.paused.value) return;
    this.isChanging = true;
    this.closeRewardsToast();
    const work = this.traces.time(ADD_OFFER, step());
    this.page.initBusyLoader(work);
    try {
      await work;
    } catch (failure) {
      this.page.explain(failure);
    } finally {
      this.isChanging = false;
    }
  }

  /** Whether a reward is being changed, or its toast is open. */
  isBusy(): boolean {
    return this.isChanging || this.showRewardsToast();
  }

  /** Whether the URL that opened the bag has a `rewardFlowId`. */
  wasOpenedForReward(): boolean {
    return this.route.snapshot.queryParamMap.has('rewardFlowId');
  }

  showToast(): void {
    hideBagToasts();
    this.showRewardsToast.set(true);
    this.toasts.next();
  }

  closeRewardsToast(): void {
    this.showRewardsToast.set(false);
  }

  scrollToList(): void {
    document.getElementById('rewards-bag-swiper')?.scrollIntoView({ block: 'center' });
  }

  private async takeOff(reward: OloReward): Promise<void> {
    await this.page.removeReward(reward);
    this.logRemoveReward(reward);
  }

  private logRemoveReward(reward: OloReward): void {
    const label = reward.getName();
    this.events.genericEvent(
      new GenericTrackingEvent({
        event: 'reward_redeem_remove_from_cart',
        category: 'rewards',
        action: 'remove_from_cart',
        label,
        params: { reward_name: label },
      }),
    );
  }

  /**
   * Loads the code that applies rewards. Most bags don't need it. `url`: see `OnDemand.fetch`. Rejects if the member signs
   * out meanwhile, because the next guest must not read about their offer.
   */
  private async redemption(url?: string): Promise<RewardRedemption> {
    const load = () => this.onDemand.fetch(() => import('./reward-redemption'), url);
    const file = await this.session.whileSignedIn(load);
    return runInInjectionContext(this.injector, () => new file.RewardRedemption(this.page));
  }

  private async createTabs(accepted: OloReward[]): Promise<RewardGroup<OloReward>[]> {
    try {
      const tabs = rewardTabs(await this.helper.createGroups(), accepted);
      this.isListLost = false;
      return tabs;
    } catch {
      this.isListLost = true;
      return this.tabs() ?? [];
    }
  }

  private showTabs(tabs: RewardGroup<OloReward>[]): void {
    this.tabs.set(tabs);
    this.page.suggestions.initializeCrossells();
    const { basket } = this.state();
    const [applied] = basket?.appliedrewards ?? [];
    // A reward has no effect in an empty bag.
    if (applied && !basket?.isFilled()) this.page.removeReward(applied).catch(() => undefined);
  }

  private async tryPending(offer: OfferName): Promise<void> {
    const reward = this.find(offer);
    if (!reward && this.isListLost) {
      // Keep the offer pending, so that a reload tries again.
      return this.page.explain(new Error(`We can't read your rewards right now. ${connectionHelp()}`));
    }
    // The member returns to the offer's URL after choosing its items.
    const hasChosen = !!offer.id && offer.id === this.route.snapshot.paramMap.get('offerId');
    await this.change(async () => (await this.redemption()).redeemPending(reward, { hasChosen }));
  }

  private find({ id, keyword }: OfferName): OloReward | undefined {
    const rewards = (this.tabs() ?? []).flatMap(({ associatedRewards }) => associatedRewards);
    // For a bundle without a choice, the link contains the `key`.
    const mark = keyword === OfferType.BUNDLENOCHOICE ? 'key' : 'keyword';
    return rewards.find((reward) => (id ? reward.externalreference === id : reward.meta_data?.[mark] === keyword));
  }
}
