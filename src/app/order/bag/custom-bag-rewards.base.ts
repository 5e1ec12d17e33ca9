import { Location } from '@angular/common';
import { Directive, Injector, computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, switchMap, take } from 'rxjs';
import { tellGuest } from '../../../core/facade/alerts';
import { Basket } from '../../../core/models/basket.model';
import { firstServed } from '../../../core/models/menu-lookups';
import { OloReward } from '../../../core/models/olo-reward.model';
import { DiscountAddedEvent, GenericTrackingEvent } from '../../../core/state/event.models';
import { memberOwned } from '../../../core/state/member-owned';
import { onDemand } from '../../../core/util/on-demand';
import { orderingFailure } from '../../../core/util/ordering-failure';
import { ANEW } from '../../../punchh/punchh-api.service';
import { OfferType } from '../../shared/offers/offer-type';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { RewardGroup } from '../../shared/rewards/reward-group.model';
import { CustomBagCheckoutBase } from './custom-bag-checkout.base';
import { rewardTabs } from './reward-tabs';

const ADD_OFFER = 'user_initiated: Add offer from bag';
const BAG_PAGE = '/order/my-bag';
/** The numbers of a reward whose items are missing, and of one that is no good here. */
const ITEMS_MISSING = 208;
const NOT_VALID = 216;

/** What an address asks the bag to take. */
interface RewardLink {
  id: string | null;
  keyword: string | null;
  /** The member has just got the offer's items. */
  isPrepared: boolean;
}

/** Third layer of the bag page: one reward or offer goes into the bag, and comes off again. */
@Directive()
export abstract class CustomBagRewardsBase extends CustomBagCheckoutBase {
  private readonly helper = inject(PunchhHelperService);
  private readonly injector = inject(Injector);
  private readonly address = inject(Location);

  /** The member's rewards and offers that go with this bag, by their price; unknown until they have come. */
  readonly tabs = memberOwned<RewardGroup<OloReward>[]>();
  readonly userAndStoreInLoyalty = computed(
    () => !!this.authentication() && this.helper.isUserEligibleForRewardsProgram(),
  );
  readonly storeInLoyalty = computed(
    () => !this.authentication() && this.helper.isStoreOfGuestEligibleForRewardsProgram(),
  );
  protected readonly menuLink = computed(() => {
    const category = firstServed(this.selectedMenu()?.categories ?? [], this.basket());
    return category && ['/location', this.selectedLocation()?.slug, 'menu', category.slug];
  });

  /** A basket from storage has no lines yet to look for an offer's items. */
  private readonly canChoose = toObservable(
    computed(() => {
      const basket = this.basket();
      return !!this.tabs() && !!this.selectedMenu() && !!basket && (!!basket.products.length || !basket.isFilled());
    }),
  );
  private isChanging = false;
  /** The member's rewards could not be read, so nobody knows what she has. */
  private isListLost = false;

  override ionViewWillEnter(): void {
    // What an address names may be newer than the list.
    if (this.linkedReward()) this.tabs.set(undefined);
    const { rewards: old } = this.state();
    const lists = this.selectors.rewards.pipe(filter((list): list is OloReward[] => !!list && list !== old));
    this.visit.follow(lists.pipe(switchMap((list) => this.createTabs(list))), (tabs) => this.showTabs(tabs));
    super.ionViewWillEnter();
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    const link = this.linkedReward();
    if (!link) return;
    // A guest comes back to it when she has signed in.
    if (!this.authentication()) this.actions.setRedirect(this.router.url);
    this.visit.follow(this.canChoose.pipe(filter(Boolean), take(1)), () => this.followLink(link));
  }

  /** A tap on a card: what is in the bag comes off, anything else goes in. */
  async onSelectReward(reward: OloReward): Promise<void> {
    if (this.rewardIsApplied(reward)) await this.changeReward(() => this.takeOff(reward));
    else if (this.hasRoomForReward()) await this.changeReward(() => this.prepareAndApply(reward));
  }

  /** Members with rewards to choose from get those instead, and nothing until it is known whether they have any. */
  protected override suggestsProducts(): boolean {
    return !this.userAndStoreInLoyalty() || this.tabs()?.length === 0;
  }

  protected override mayPropose(): boolean {
    return super.mayPropose() && !this.isChanging;
  }

  protected override async loadRewards(): Promise<void> {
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
    this.initializeCrossells();
    const { basket } = this.state();
    const [applied] = basket?.appliedrewards ?? [];
    // Nothing is left for it to make cheaper.
    if (applied && !basket?.isFilled()) this.removeReward(applied).catch(() => undefined);
  }

  private linkedReward(): RewardLink | null {
    const { paramMap, queryParamMap } = this.route.snapshot;
    const offer = paramMap.get('offerId');
    const id = offer ?? queryParamMap.get('rewardFlowId');
    const keyword = queryParamMap.get('offerParam');
    return id || keyword ? { id, keyword, isPrepared: !!offer } : null;
  }

  /** A link only adds. It leaves the history, so that neither Back nor a reload puts back what she has taken off. */
  private async followLink({ id, keyword, isPrepared }: RewardLink): Promise<void> {
    const rewards = (this.tabs() ?? []).flatMap(({ associatedRewards }) => associatedRewards);
    const reward = rewards.find(({ externalreference, meta_data }) => {
      if (id) return externalreference === id;
      // A link names a set without a choice by its kind.
      return meta_data?.[keyword === OfferType.BUNDLENOCHOICE ? 'key' : 'keyword'] === keyword;
    });
    if (!reward && this.isListLost) {
      // The address stays: a reload tries again.
      return this.explain(new Error("We can't read your rewards right now. Check your connection, and try again."));
    }
    this.address.replaceState(BAG_PAGE);
    if (!reward) return this.tellNotApplied();
    if (this.rewardIsApplied(reward) || !this.hasRoomForReward()) return;
    await this.changeReward(() => (isPrepared ? this.applyPrepared(reward) : this.prepareAndApply(reward)));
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
  private async changeReward(change: () => Promise<void>): Promise<void> {
    if (this.isChanging || this.paused.value) return;
    this.isChanging = true;
    this.closeRewardsToast();
    const work = this.traces.time(ADD_OFFER, change());
    this.initBusyLoader(work);
    try {
      await work;
    } catch (failure) {
      this.explain(failure);
    } finally {
      this.isChanging = false;
    }
  }

  /** Without its items the offer waits: they bring the member back to the bag at the offer's own address. */
  private async prepareAndApply(reward: OloReward): Promise<void> {
    const [menu, { basket }] = [this.selectedMenu(), this.state()];
    if (!menu || !basket) throw new Error("We can't read the menu right now. Check your connection, and try again.");
    // Most bags need none of its code.
    const { OfferService } = await onDemand(() => import('../../shared/offers/offer.service'));
    if (!(await this.injector.get(OfferService).proceedProductByOffer(reward, menu, basket))) return;
    try {
      await this.apply(reward);
    } catch (failure) {
      if (refusesReward(failure)) await this.takeBackItems(basket);
      throw failure;
    }
  }

  /** What came for the offer alone would stay at its full price. */
  private async takeBackItems({ products: before }: Basket): Promise<void> {
    const lines = this.state().basket?.products ?? [];
    for (const line of lines) {
      if (!before.some(({ id }) => id === line.id)) await this.actions.deleteFromBasket(line);
    }
  }

  /** Whoever comes with the items needs no second look at them; an old link may come without. */
  private async applyPrepared(reward: OloReward): Promise<void> {
    if (!this.state().basket?.isFilled()) return this.prepareAndApply(reward);
    try {
      await this.apply(reward);
    } catch (failure) {
      if (orderingFailure(failure).num !== ITEMS_MISSING) throw failure;
      await this.prepareAndApply(reward);
    }
  }

  private async apply(reward: OloReward): Promise<void> {
    const isFilled = !!this.state().basket?.isFilled();
    try {
      await this.selectReward(reward);
      if (isFilled) await this.actions.validateBasket();
    } catch (failure) {
      const isInBag = this.rewardIsApplied(reward);
      if (isInBag && refusesReward(failure)) await this.removeReward(reward);
      // What else the order lacks, such as a time at which the kitchen is open, is told at Checkout.
      if (!isInBag || refusesReward(failure)) throw failure;
    }
    if (!this.rewardIsApplied(reward)) throw { num: NOT_VALID };
    this.events.discountAdded(new DiscountAddedEvent({}));
    const menu = this.menuLink();
    if (isFilled || !menu) this.showToast();
    else await this.router.navigate(menu);
  }

  private async takeOff(reward: OloReward): Promise<void> {
    await this.selectReward(reward);
    this.logRemoveReward(reward);
  }

  private tellNotApplied(): void {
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

function refusesReward(failure: unknown): boolean {
  const { num, message } = orderingFailure(failure);
  return num === ITEMS_MISSING || num === NOT_VALID || message.includes('reward is not valid');
}
