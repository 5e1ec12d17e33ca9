import { Location } from '@angular/common';
import { Injector, computed, inject, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Subject, combineLatest, filter, map, switchMap, take, timer } from 'rxjs';
import { askGuest, tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { OloReward } from '../../../core/models/olo-reward.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { DiscountAddedEvent, GenericTrackingEvent } from '../../../core/state/event.models';
import { memberOwned } from '../../../core/state/member-owned';
import { AppRefusal } from '../../../core/util/app-refusal';
import { connectionHelp } from '../../../core/util/connection-help';
import { onDemand } from '../../../core/util/on-demand';
import { RefusalNumber, orderingFailure } from '../../../core/util/ordering-failure';
import { ANEW } from '../../../punchh/punchh-api.service';
import { ErrorWordingService } from '../../facade/error-wording.service';
import { hideBagToasts } from '../../shared/add-item-toast';
import { OfferType } from '../../shared/offers/offer-type';
import type { OfferService } from '../../shared/offers/offer.service';
import { OfferName, PendingOfferService, offerInAddress } from '../../shared/offers/pending-offer.service';
import { price } from '../../shared/price-and-calories';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { RewardGroup } from '../../shared/rewards/reward-group.model';
import type { CustomBagComponent } from './custom-bag.component';
import { rewardTabs } from './reward-tabs';

const ADD_OFFER = 'user_initiated: Add offer from bag';
const BAG_PAGE = '/order/my-bag';
const TOAST_MS = 5000;

/** The member's rewards and offers: one of them goes into the bag, and comes off again. */
export class BagRewards {
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly state = this.selectors.now;
  private readonly events = inject(EventStateActions);
  private readonly traces = inject(PerformanceTraces);
  private readonly route = inject(ActivatedRoute);
  private readonly address = inject(Location);
  private readonly injector = inject(Injector);
  private readonly helper = inject(PunchhHelperService);
  private readonly wording = inject(ErrorWordingService);
  private readonly pending = inject(PendingOfferService);
  private readonly text = texts();

  /** Those that go with this bag, by their price; unknown until they have come. */
  readonly tabs = memberOwned<RewardGroup<OloReward>[]>();
  readonly loyaltyPoints = toSignal(this.selectors.loyaltyPoints.pipe(map((loyalty) => loyalty?.currentPoints ?? 0)));
  readonly userAndStoreInLoyalty = computed(
    () => !!this.page.authentication() && this.helper.isUserEligibleForRewardsProgram(),
  );
  readonly storeInLoyalty = computed(
    () => !this.page.authentication() && this.helper.isStoreOfGuestEligibleForRewardsProgram(),
  );
  readonly showRewardsToast = signal(false);
  /** Waits for its items, or for its guest to sign in. */
  readonly pendingOffer = this.pending.offer;

  /** A basket from storage has no lines yet to look for an offer's items. */
  private readonly canChoose = toObservable(
    computed(() => {
      const basket = this.page.basket();
      return (
        !!this.tabs() && !!this.page.selectedMenu() && !!basket && (!!basket.products.length || !basket.isFilled())
      );
    }),
  );
  private readonly toasts = new Subject<void>();
  private isChanging = false;
  /** The member's rewards could not be read, so nobody knows what she has. */
  private isListLost = false;

  constructor(private readonly page: CustomBagComponent) {}

  begin(): void {
    // What an address names may be newer than the list.
    if (offerInAddress(this.route.snapshot)) this.tabs.set(undefined);
    const { rewards: old } = this.state();
    const lists = this.selectors.rewards.pipe(filter((list): list is OloReward[] => !!list && list !== old));
    const { visit, suggestions } = this.page;
    visit.follow(lists.pipe(switchMap((list) => this.createTabs(list))), (tabs) => this.showTabs(tabs));
    visit.follow(this.toasts.pipe(switchMap(() => timer(TOAST_MS))), () => {
      this.closeRewardsToast();
      suggestions.handleDisruptiveUpsell();
    });
  }

  /** What the address names waits like any other offer: until there is enough to choose from, and something to apply it to. */
  followAddress(): void {
    const link = offerInAddress(this.route.snapshot);
    if (link) {
      this.pending.begin(link);
      // Neither Back nor a reload may put back what she has taken off.
      this.address.replaceState(BAG_PAGE);
    }
    const offers = combineLatest([this.canChoose, this.selectors.basket]).pipe(
      map(([canChoose]) => (canChoose ? this.pending.due() : null)),
      filter((offer) => !!offer),
      take(1),
    );
    this.page.visit.follow(offers, (offer) => this.tryPending(offer));
  }

  /** Reads what the member has. */
  async load(): Promise<void> {
    // She may have spent at the till what the reward in her bag costs. The check of the bag follows the new balance.
    if (this.state().basket?.appliedrewards?.length) {
      this.actions.getPunchhUser(null, ANEW).catch(() => undefined);
    }
    try {
      await this.actions.getRewards();
    } catch {
      this.isListLost = true;
      if (!this.tabs()) this.showTabs([]);
    }
  }

  /** A tap on a card: what is in the bag comes off, anything else goes in. */
  async onSelectReward(reward: OloReward): Promise<void> {
    if (this.page.rewardIsApplied(reward)) await this.change(() => this.takeOff(reward));
    else if (this.hasRoomForReward()) await this.change(() => this.prepareAndApply(reward));
  }

  /** Something is changing, or has just been told. */
  isInHand(): boolean {
    return this.isChanging || this.showRewardsToast();
  }

  /** The rewards page has sent her here for one. */
  hasBroughtGuest(): boolean {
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

  /** The list stands further down on the page. */
  scrollToList(): void {
    document.getElementById('rewards-bag-swiper')?.scrollIntoView({ block: 'center' });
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
    // Nothing is left for it to make cheaper.
    if (applied && !basket?.isFilled()) this.page.removeReward(applied).catch(() => undefined);
  }

  /** It is only added, never taken off. */
  private async tryPending({ id, keyword }: OfferName): Promise<void> {
    const rewards = (this.tabs() ?? []).flatMap(({ associatedRewards }) => associatedRewards);
    const reward = rewards.find(({ externalreference, meta_data }) => {
      if (id) return externalreference === id;
      // A link names a set without a choice by its kind.
      return meta_data?.[keyword === OfferType.BUNDLENOCHOICE ? 'key' : 'keyword'] === keyword;
    });
    if (!reward && this.isListLost) {
      // It goes on waiting: a reload tries again.
      return this.page.explain(new Error(`We can't read your rewards right now. ${connectionHelp()}`));
    }
    if (!reward) return this.tellNotApplied();
    if (this.page.rewardIsApplied(reward) || !this.hasRoomForReward()) return this.pending.end();
    // At the offer's own address the member is back with its items.
    const isPrepared = !!id && id === this.route.snapshot.paramMap.get('offerId');
    await this.change(async () => {
      try {
        await (isPrepared ? this.applyPrepared(reward) : this.prepareAndApply(reward));
      } catch (failure) {
        const items = this.page.rewardIsApplied(reward) ? [] : await this.itemsGotFor(reward);
        if (!items.length) throw failure;
        void this.askToTakeOut(items, failure);
      }
    });
  }

  /** One discount for each order. Nothing leaves the bag to make room for another. */
  private hasRoomForReward(): boolean {
    const { coupon, appliedrewards } = this.state().basket ?? {};
    if (!coupon && !appliedrewards?.length) return true;
    const text = (key: string) => this.text(`Alert_Action.${coupon ? 'apply_reward' : 'remove_reward'}.${key}`);
    void tellGuest(this.actions, {
      title: text('title'),
      text: text('description'),
      button: this.text('Common.Labels.Ok'),
      hasCloseButton: !coupon,
    });
    return false;
  }

  /** One change at a time: a second tap has nothing to add. */
  private async change(step: () => Promise<void>): Promise<void> {
    if (this.isChanging || this.page.paused.value) return;
    this.isChanging = true;
    this.closeRewardsToast();
    const work = this.traces.time(ADD_OFFER, step());
    this.page.initBusyLoader(work);
    try {
      await work;
    } catch (failure) {
      this.pending.end();
      this.page.explain(failure);
    } finally {
      this.isChanging = false;
    }
  }

  /** Without its items the offer waits. */
  private async prepareAndApply(reward: OloReward): Promise<void> {
    const { menu, basket } = this.order();
    const offers = await this.offers();
    if (await offers.proceedProductByOffer(reward, menu, basket)) await this.applyWithItems(reward, basket);
  }

  private order(): { menu: Menu; basket: Basket } {
    const [menu, { basket }] = [this.page.selectedMenu(), this.state()];
    if (!menu || !basket) throw new Error(`We can't read the menu right now. ${connectionHelp()}`);
    return { menu, basket };
  }

  /** Most bags need none of its code. */
  private async offers(): Promise<OfferService> {
    const file = await onDemand(() => import('../../shared/offers/offer.service'));
    return this.injector.get(file.OfferService);
  }

  /** What was added for the offer since the bag was as given goes again with it: it would stay at its full price. */
  private async applyWithItems(reward: OloReward, { products: before }: Basket): Promise<void> {
    try {
      await this.apply(reward);
    } catch (failure) {
      const lines = this.page.rewardIsApplied(reward) ? [] : (this.state().basket?.products ?? []);
      const added = lines.filter(({ id }) => !before.some((line) => line.id === id));
      try {
        await this.takeOut(added);
      } catch {
        // On a dead connection they are still there: she has to know what they cost.
        return void this.askToTakeOut(added, failure);
      }
      throw failure;
    }
  }

  private async takeOut(lines: BasketProduct[]): Promise<void> {
    for (const line of lines) await this.actions.deleteFromBasket(line);
  }

  private async itemsGotFor(reward: OloReward): Promise<BasketProduct[]> {
    const { menu, basket } = this.order();
    return (await this.offers()).itemsGotFor(reward, menu, basket);
  }

  /** What the member has chosen herself she may want without the offer, too. */
  private async askToTakeOut(items: BasketProduct[], refusal: unknown): Promise<void> {
    this.pending.end();
    const { num, message } = orderingFailure(refusal);
    const names = items.map(({ name }) => name).join(' and ');
    const cost = price(items.reduce((sum, { totalcost }) => sum + totalcost, 0));
    const isUnwanted = await askGuest(this.actions, {
      title: 'Oops!',
      text: `${this.wording.getErrorMessage(num, message)} Without the offer you pay ${cost} for ${names}.`,
      button: 'Remove',
      closeButton: 'Keep',
    });
    if (isUnwanted) await this.change(() => this.takeOut(items));
  }

  /** The member is back with what she has chosen, and gets what needs no choice. An old link may come without anything. */
  private async applyPrepared(reward: OloReward): Promise<void> {
    const { menu, basket } = this.order();
    if (!basket.isFilled()) return this.prepareAndApply(reward);
    if (!(await (await this.offers()).addRest(reward, menu, basket))) return;
    try {
      await this.applyWithItems(reward, basket);
    } catch (failure) {
      if (orderingFailure(failure).num !== RefusalNumber.RewardLacksItems) throw failure;
      await this.prepareAndApply(reward);
    }
  }

  private async apply(reward: OloReward): Promise<void> {
    try {
      await this.page.selectReward(reward);
      await this.actions.validateBasket();
    } catch (failure) {
      if (!this.page.rewardIsApplied(reward)) throw failure;
      if (this.wording.isAboutOffer(failure)) return this.giveUp(reward, failure);
      // What else the order lacks, such as a time at which the kitchen is open, is told at Checkout.
    }
    if (!this.page.rewardIsApplied(reward)) throw new AppRefusal({ num: RefusalNumber.RewardNotValid });
    this.pending.end();
    this.events.discountAdded(new DiscountAddedEvent({}));
    this.showToast();
  }

  /** An offer that the order can't be placed with doesn't stay. The check that follows its removal may still find fault. */
  private async giveUp(reward: OloReward, refusal: unknown): Promise<never> {
    try {
      await this.page.removeReward(reward);
    } catch (failure) {
      if (this.page.rewardIsApplied(reward)) throw failure;
    }
    throw refusal;
  }

  private async takeOff(reward: OloReward): Promise<void> {
    await this.page.selectReward(reward);
    this.logRemoveReward(reward);
  }

  private tellNotApplied(): void {
    this.pending.end();
    void tellGuest(this.actions, {
      title: 'Oops!',
      text: "This reward or offer can't be used for this order. It was not applied.",
      button: this.text('Common.Labels.Okay'),
    });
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
}
