import { Injectable, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { PunchhBalance, PunchhRedeemable, PunchhRedemption, PunchhReward } from '../../../core/models/punchh.model';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { Dispatched } from '../../../core/state/dispatcher';
import { LocalAppStateSelectors } from '../../../core/state/local-app-state-selectors.service';
import { asMember, memberRecord } from '../../../core/state/member';
import { isInLoyaltyArea } from '../../../core/util/loyalty-area';
import { RELOAD, PunchhApiService } from '../../../punchh/punchh-api.service';
import { asWalletRedeemable } from '../../../punchh/wallet-redeemable';
import { OFFERS_TAB, RewardGroup } from './reward-group.model';

/** An offer that the member has, or a reward on sale. */
export type MemberReward = PunchhReward | PunchhRedeemable;

/** Loads and redeems the member's rewards for the pages, and checks who can use the program. */
@Injectable({ providedIn: 'root' })
export class PunchhHelperService {
  private readonly api = inject(PunchhApiService);
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly member = toSignal(memberRecord(this.selectors).pipe(map(asMember)));
  private readonly location = toSignal(this.selectors.selectedLocation);
  private readonly zipCodes = toSignal(inject(LocalAppStateSelectors).qualifyingLoyaltyZipCodes);

  /** Whether the member's zip code is in the program's area. `true` for guests, whose zip code is unknown. */
  readonly inPilot = computed(() => isInLoyaltyArea(this.zipCodes(), this.member()));

  /** Returns a tab for each price, in the program's order, then one for the offers. */
  async createGroups(): Promise<RewardGroup<MemberReward>[]> {
    const [offers, onSale] = await Promise.all([this.getUserOffers(), this.getUserRewards()]);
    // A reward without a price can't be bought.
    const rewards = onSale.filter((reward) => reward.points_required_to_redeem != null);
    const prices = [...new Set(rewards.map((reward) => reward.getPrice()))];
    return [
      ...prices.map((price, index) => ({
        selected: index === 0,
        header: String(price),
        associatedRewards: rewards.filter((reward) => reward.getPrice() === price),
      })),
      { selected: false, header: OFFERS_TAB, associatedRewards: this.sortOffers(offers) },
    ];
  }

  /** Sorts the offers by expiration date, those without one last. */
  sortOffers(offers: PunchhReward[]): PunchhReward[] {
    const endOf = ({ expiring_at_tz: end }: PunchhReward) => Date.parse(end ?? '') || Infinity;
    return [...offers].sort((one, other) => {
      const [end, otherEnd] = [endOf(one), endOf(other)];
      if (end !== otherEnd) return end - otherEnd;
      return end === Infinity ? one.reward_id - other.reward_id : 0;
    });
  }

  getUserOffers(): Promise<PunchhReward[]> {
    return this.api.getPunchhUserOffers(RELOAD);
  }

  /** Also puts the rewards into the state, because the cost summary needs their prices. */
  async getUserRewards(): Promise<PunchhRedeemable[]> {
    const { payload } = (await this.actions.getPurchasableRewards(RELOAD)) as Dispatched<PunchhRedeemable[]>;
    return payload;
  }

  getUserBalance(ttl?: string): Promise<PunchhBalance> {
    return this.api.getPunchhBalance(ttl);
  }

  /** Creates a code for use in the restaurant. A reward on sale is paid immediately, so ask the member first. */
  getActiveRedemption(reward: MemberReward): Promise<PunchhRedemption> {
    const wanted = reward instanceof PunchhReward ? asWalletRedeemable(reward) : reward;
    return this.actions.purchaseReward(wanted) as Promise<PunchhRedemption>;
  }

  /** Returns any code that the member has paid for but not used, so that nothing is bought twice by mistake. */
  async getUnusedCode(reward: PunchhRedeemable): Promise<PunchhRedemption | undefined> {
    const { active_redemptions: codes = [] } = await this.getUserBalance(RELOAD);
    return codes.filter((code) => code.getReference() === reward.getPurchaseId()).at(-1);
  }

  /** Returns the offer or reward with this `reward_id` or `redeemable_id`, if there is one. */
  async getRewardById(id: string): Promise<MemberReward | undefined> {
    const [offers, rewards] = await Promise.all([this.getUserOffers(), this.getUserRewards()]);
    return [...offers, ...rewards].find((reward) =>
      [(reward as PunchhReward).reward_id, reward.redeemable_id].some((own) => own != null && String(own) === id),
    );
  }

  /** Returns the paid reward with the newest code, or else the offer with the newest code, if any. */
  async getExistingReward(): Promise<MemberReward | undefined> {
    // Request the offers now to save time, although they may not be needed.
    const offers = this.getUserOffers();
    offers.catch(() => undefined);
    const { active_redemptions: codes = [] } = await this.getUserBalance(RELOAD);
    const onSale = codes.length ? await this.getUserRewards() : [];
    // The platform lists the oldest code first.
    const paidFor = codes.flatMap((code) => onSale.filter((reward) => reward.getPurchaseId() === code.getReference()));
    if (paidFor.length) return paidFor.at(-1);
    const madeAt = ({ redemption_details: code }: PunchhReward) => Date.parse(code?.created_at ?? '') || 0;
    const withCode = (await offers).filter((offer) => offer.redemption_details);
    return withCode.sort((one, other) => madeAt(other) - madeAt(one))[0];
  }

  /** Whether the member can use the program. `true` for guests. If `checkStore` is `false`, ignores the restaurant. */
  isUserEligibleForRewardsProgram(checkStore = true): boolean {
    const member = this.member();
    return !member || isInLoyaltyArea(this.zipCodes(), member, checkStore ? this.location() : null);
  }

  /** Whether a guest could use the program at the selected restaurant. Always `true` for members. */
  isStoreOfGuestEligibleForRewardsProgram(): boolean {
    return !!this.member() || isInLoyaltyArea(this.zipCodes(), this.location());
  }
}
