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
import { ANEW, PunchhApiService } from '../../../punchh/punchh-api.service';
import { asWalletRedeemable } from '../../../punchh/wallet-redeemable';
import { OFFERS_TAB, RewardGroup } from './reward-group.model';

/** What a member can use: an offer that she holds, or a reward to be bought. */
export type MemberReward = PunchhReward | PunchhRedeemable;

/** The member's rewards as the screens show them, and who may take part in the program. */
@Injectable({ providedIn: 'root' })
export class PunchhHelperService {
  private readonly api = inject(PunchhApiService);
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly member = toSignal(memberRecord(this.selectors).pipe(map(asMember)));
  private readonly location = toSignal(this.selectors.selectedLocation);
  private readonly zipCodes = toSignal(inject(LocalAppStateSelectors).qualifyingLoyaltyZipCodes);

  /** Whether the program is open to whoever uses the app, wherever she orders. It is to a guest: nobody knows her zip code. */
  readonly inPilot = computed(() => isInLoyaltyArea(this.zipCodes(), this.member()));

  /** One tab for each price, in the order in which the program lists them, then the offers. */
  async createGroups(): Promise<RewardGroup<MemberReward>[]> {
    const [offers, onSale] = await Promise.all([this.getUserOffers(), this.getUserRewards()]);
    // A record without a price can't be bought, and has no tab.
    const rewards = onSale.filter((reward) => reward.getPrice() != null);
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

  /** What ends first comes first; then what doesn't end. */
  sortOffers(offers: PunchhReward[]): PunchhReward[] {
    const endOf = ({ expiring_at_tz: end }: PunchhReward) => Date.parse(end ?? '') || Infinity;
    return [...offers].sort((one, other) => {
      const [end, otherEnd] = [endOf(one), endOf(other)];
      if (end !== otherEnd) return end - otherEnd;
      return end === Infinity ? one.reward_id - other.reward_id : 0;
    });
  }

  getUserOffers(): Promise<PunchhReward[]> {
    return this.api.getPunchhUserOffers(ANEW);
  }

  /** The store gets them as well: the bill of a bag tells by them what its reward costs. */
  async getUserRewards(): Promise<PunchhRedeemable[]> {
    const { payload } = (await this.actions.getPurchasableRewards(ANEW)) as Dispatched<PunchhRedeemable[]>;
    return payload;
  }

  getUserBalance(ttl?: string): Promise<PunchhBalance> {
    return this.api.getPunchhBalance(ttl);
  }

  /** Turns a reward into a code for the till. An offer is free; a reward on sale is paid for now, so she must have said yes. */
  getActiveRedemption(reward: MemberReward): Promise<PunchhRedemption> {
    const wanted = reward instanceof PunchhReward ? asWalletRedeemable(reward) : reward;
    return this.actions.purchaseReward(wanted) as Promise<PunchhRedemption>;
  }

  /** The code that the member has paid for and not used yet, if any: nobody buys the same reward twice by mistake. */
  async getUnusedCode(reward: PunchhRedeemable): Promise<PunchhRedemption | undefined> {
    const { active_redemptions: codes = [] } = await this.getUserBalance(ANEW);
    return codes.filter((code) => code.getReference() === reward.getPurchaseId()).at(-1);
  }

  /** The offer or reward that a link names by either of its numbers. */
  async getRewardById(id: string): Promise<MemberReward | undefined> {
    const [offers, rewards] = await Promise.all([this.getUserOffers(), this.getUserRewards()]);
    return [...offers, ...rewards].find((reward) =>
      [(reward as PunchhReward).reward_id, reward.redeemable_id].some((own) => own != null && String(own) === id),
    );
  }

  /** What the member has a code for: a reward that she has paid for comes before the offer for which she made one last. */
  async getExistingReward(): Promise<MemberReward | undefined> {
    // Asked for at once, although they may not be needed.
    const offers = this.getUserOffers();
    offers.catch(() => undefined);
    const { active_redemptions: codes = [] } = await this.getUserBalance(ANEW);
    const onSale = codes.length ? await this.getUserRewards() : [];
    const paidFor = onSale.find((reward) => codes.some((code) => code.getReference() === reward.getPurchaseId()));
    if (paidFor) return paidFor;
    const madeAt = ({ redemption_details: code }: PunchhReward) => Date.parse(code?.created_at ?? '') || 0;
    const withCode = (await offers).filter((offer) => offer.redemption_details);
    return withCode.sort((one, other) => madeAt(other) - madeAt(one))[0];
  }

  /** For a member; `checkStore` asks for the restaurant where she orders as well. A guest is welcome. */
  isUserEligibleForRewardsProgram(checkStore = true): boolean {
    const member = this.member();
    return !member || isInLoyaltyArea(this.zipCodes(), member, checkStore ? this.location() : null);
  }

  /** For a guest, of whom only the restaurant is known. */
  isStoreOfGuestEligibleForRewardsProgram(): boolean {
    return !!this.member() || isInLoyaltyArea(this.zipCodes(), this.location());
  }
}
