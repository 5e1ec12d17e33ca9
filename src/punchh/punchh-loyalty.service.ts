/*
 * Loads the member's profile, points, rewards, history and challenges, and builds the wallet from
 * several of these sources. `getLoyaltyProfile` puts the balance into the state as part of the
 * member, and `getLoyaltyRewards` reads it from there, so the profile has to be loaded before the
 * wallet. Results meant for the state pass through `MemberSession`, which keeps a late answer of
 * an ended session out of it. A purchase starts both steps again, in that order, in the
 * background.
 */
import { Injectable, inject } from '@angular/core';
import { MemberSession } from '../core/api/member-session.service';
import {
  PunchhBalance,
  PunchhChallenge,
  PunchhHistoryEvent,
  PunchhRedeemable,
  PunchhRedemption,
  PunchhReward,
  PunchhUser,
  PunchhWalletRedeemable,
} from '../core/models/punchh.model';
import { LoyaltyStoreOffer } from '../core/models/reward';
import { LoyaltyPoints, LoyaltyProvider } from '../core/providers/loyalty-provider';
import { GorvelSSOProvider } from '../core/providers/sso-provider';
import { LoyaltyProviderType } from '../core/settings/provider-kinds';
import { AppStateActionType as Type } from '../core/state/app-state';
import { AppStateSelectors } from '../core/state/app-state-selectors.service';
import { Dispatched, dispatcher } from '../core/state/dispatcher';
import { Logger } from '../core/util/logger.service';
import { uniqueBy } from '../core/util/unique-by';
import { PlainRecord, PunchhApiService } from './punchh-api.service';

/**
 * An entry is either a code that can be redeemed or a reward. `withPicture` tells them apart by
 * class, so entries must be real instances, not plain objects.
 */
export type WalletEntry = PunchhRedemption | PunchhReward;

/** Loads points and rewards of the member and stores them in the app's state. */
@Injectable({ providedIn: 'root' })
export class PunchhLoyaltyService implements LoyaltyProvider {
  readonly provider = LoyaltyProviderType.PUNCHH;
  private readonly api = inject(PunchhApiService);
  private readonly sso = inject(GorvelSSOProvider);
  private readonly session = inject(MemberSession);
  private readonly dispatch = dispatcher();
  private readonly state = inject(AppStateSelectors).now;
  private readonly logger = new Logger('PunchhLoyaltyService');

  /** If the balance can't be loaded, the points stay unchanged. */
  async getLoyaltyProfile(user?: object | null, ttl?: string): Promise<PunchhUser> {
    // Set inside the callback below, and returned even if the session has changed and nothing is
    // stored.
    let profile!: PunchhUser;
    await this.session.ifSameSession(
      async () => (profile = await this.readProfile(user, ttl)),
      ({ balance }) => {
        this.dispatch(Type.PUNCHH_USER, profile);
        // The points are left alone when there is no balance. Dispatching zeros instead would look
        // like an empty account.
        if (balance) this.dispatch(Type.LOYALTY_POINTS, pointsOf(balance));
      },
    );
    return profile;
  }

  /**
   * The wallet: codes for the till, newest first and one for each reward, then rewards, then offers. Empty before the
   * balance is loaded.
   */
  async getLoyaltyRewards(ttl?: string): Promise<WalletEntry[]> {
    const balance = this.state().punchhUser?.balance;
    if (!balance) return [];
    // The order matters beyond display: entries already in the list win over offers with the same
    // id.
    const wallet: WalletEntry[] = [...newestCodes(balance.active_redemptions), ...(balance.rewards ?? [])];
    // Must finish before `purchasableRewards` is read from the state below, because that is where
    // the pictures are taken from.
    await this.getPurchasableRewards(ttl);
    const offers = await this.api.getPunchhUserOffers(ttl);
    for (const offer of offers) {
      // Compares with the growing list, so an offer repeated in the answer is also added once.
      if (!wallet.some((entry) => entry.getId() === offer.getId())) wallet.push(offer);
    }
    const onSale = this.state().purchasableRewards;
    // Without purchasable rewards in the state the entries are returned as they are, without added
    // pictures.
    return onSale ? wallet.map((entry) => withPicture(entry, onSale, offers)) : wallet;
  }

  getPurchasableRewards(ttl?: string): Promise<Dispatched<PunchhRedeemable[]>> {
    return this.session.putOwn(Type.PURCHASABLE_REWARDS, () => this.api.getPunchhRedeemables(ttl));
  }

  /**
   * Builds the wallet with `getLoyaltyRewards` and stores it, whereas calling that method directly
   * leaves `walletRewards` unchanged.
   */
  getWalletRewards(ttl?: string): Promise<Dispatched<WalletEntry[]>> {
    return this.session.putOwn(Type.WALLET_REWARDS, () => this.getLoyaltyRewards(ttl));
  }

  checkProfileInstance(profile: unknown): boolean {
    return this.sso.checkProfileInstance(profile);
  }

  /** Resolves after the purchase. Then reloads points and wallet, and only logs a failure of that. */
  async purchaseReward(reward: PunchhRedeemable | PunchhWalletRedeemable): Promise<PunchhRedemption> {
    const redemption = await this.api.purchaseRedeemable(reward);
    // Not awaited, so the buyer gets the code at once. The profile comes first because the wallet
    // is built from the balance it stores.
    this.getLoyaltyProfile()
      .then(() => this.getWalletRewards())
      .catch((failure) => this.logger.error('unable to reload the wallet after a purchase', failure));
    return redemption;
  }

  getLoyaltyHistory(): Promise<PunchhHistoryEvent[]> {
    return this.api.getPunchhHistory();
  }

  getPunchhBalance(ttl?: string): Promise<PunchhBalance> {
    return this.api.getPunchhBalance(ttl);
  }

  async createPunchhRedemptionFromBankedCurrency(amount: number): Promise<WalletEntry> {
    const redemption = await this.api.createRedemptionFromBankedCurrencyPunchh(amount);
    const wallet = await this.getLoyaltyRewards();
    // Prefers the wallet's entry, which may carry a picture. If no entry has the id, for example
    // because no balance is loaded, the new redemption itself is returned.
    return wallet.find((entry) => entry.getId() === redemption.getId()) ?? redemption;
  }

  async fetchPunchhChallenges(): Promise<PunchhChallenge[]> {
    // `putOwn` resolves with the dispatched action, so the list is taken from its `payload`.
    return (await this.session.putOwn(Type.SET_PUNCHH_CHALLENGES, () => this.readChallenges())).payload;
  }

  private async readProfile(user?: object | null, ttl?: string): Promise<PunchhUser> {
    const member = user ?? (await this.sso.getUser());
    // A profile that the sign-in provider recognizes may carry the loyalty record in
    // `loyaltyProfile`. If it doesn't, or isn't recognized, the member itself is used.
    const known = this.sso.checkProfileInstance(member) && (member as { loyaltyProfile?: object }).loyaltyProfile;
    const profile = new PunchhUser(known || member);
    // If the request fails, the last balance in the state is kept. With 120 points stored, the
    // profile still shows 120.
    const balance = (await this.readBalance(ttl)) ?? this.state().punchhUser?.balance;
    if (balance) profile.balance = balance;
    return profile;
  }

  /** Returns the challenges in the order in which their details are loaded. */
  private async readChallenges(): Promise<PunchhChallenge[]> {
    const { challenges } = await this.api.getPunchhChallenges(true);
    const list: PunchhChallenge[] = [];
    // The details are requested in parallel. One failed request rejects the whole list.
    await Promise.all(
      challenges.map(async (challenge) => {
        const details = await this.api.getPunchhChallengeById(challenge['id'], true);
        // Fields of the details replace those of the same name from the overview list.
        list.push(new PunchhChallenge({ ...challenge, ...details }));
      }),
    );
    return list;
  }

  /**
   * Turns a failure into `undefined`, so that a profile can load without its balance.
   * `getPunchhBalance` passes failures on instead.
   */
  private async readBalance(ttl?: string): Promise<PunchhBalance | undefined> {
    try {
      return await this.api.getPunchhBalance(ttl);
    } catch (failure) {
      this.logger.error('unable to retrieve user balance in punchh', failure);
      return undefined;
    }
  }

  // For other brands.
  fetchPunchhMembershipLevelQualificationPoints(): Promise<PlainRecord> {
    return this.api.getPunchhMembershipLevelQualificationPoints();
  }
}

/**
 * Missing figures count as 0, so the state holds numbers once a balance is known.
 */
function pointsOf({ account_balance: account }: PunchhBalance): LoyaltyPoints {
  return { currentPoints: account?.redeemable_points ?? 0, lifetimePoints: account?.lifetime_points ?? 0 };
}

/** The program lists the oldest first. */
function newestCodes(redemptions: PunchhRedemption[] = []): PunchhRedemption[] {
  // Copies the list before reversing it, because `reverse` works in place and the list belongs to
  // the state. Codes R1 and R2 for reward 5 and R3 for reward 9 become R3, R2.
  return uniqueBy([...redemptions].reverse(), (redemption) => redemption.redeemable_id);
}

/** Adds an image to a code: that of its reward for points, else that of its offer. */
function withPicture(entry: WalletEntry, onSale: LoyaltyStoreOffer[], offers: PunchhReward[]): WalletEntry {
  if (!(entry instanceof PunchhRedemption)) return entry;
  const reward = onSale.find((candidate) => candidate.getPurchaseId() === entry.getReference());
  const offer = offers.find((candidate) => candidate.redemption_details?.getId() === entry.getId());
  const source = reward ?? offer;
  // Builds a new redemption instead of changing the entry, which the state still holds.
  return source ? new PunchhRedemption({ ...entry, redemption_image_url: source.getImageUri() }) : entry;
}
