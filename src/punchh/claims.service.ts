import { Injectable, inject } from '@angular/core';
import { MemberSession } from '../core/api/member-session.service';
import { LoyaltyTransactionType } from '../core/models/loyalty-transaction';
import { memberOwned } from '../core/state/member-owned';
import { isRefusal } from '../core/util/ordering-failure';
import { RELOAD, PointsEarned, PunchhApiService, ReceiptCode } from './punchh-api.service';

/** Points or an offer that the member received. */
interface Gift {
  id: string | number;
  earned: PointsEarned;
}

/** Claims receipts or promotion codes. Each works once, and its result is visible in the member's data. */
class Claims {
  private readonly session = inject(MemberSession);
  private readonly known = memberOwned<Gift[]>();
  /** A code whose response was lost, and the gifts before the first attempt. */
  private readonly lostClaim = memberOwned<{ code: string; before?: Gift[] }>();

  constructor(private readonly readGifts: () => Promise<Gift[]>) {}

  /** Loads the gifts so far. A failure is ignored, because a claim also works without them. */
  async preloadGifts(): Promise<void> {
    await this.session.ifSameSession(this.readGifts, (gifts) => this.known.set(gifts)).catch(() => undefined);
  }

  claim(code: string, send: () => Promise<PointsEarned>): Promise<PointsEarned> {
    return this.session.whileSignedIn(() => this.sendClaim(code, send));
  }

  private async sendClaim(code: string, send: () => Promise<PointsEarned>): Promise<PointsEarned> {
    try {
      const earned = await send();
      this.lostClaim.set(undefined);
      void this.reloadGifts();
      return earned;
    } catch (failure) {
      const earlier = this.lostClaim();
      const before = earlier?.code === code ? earlier.before : this.known();
      if (!isRefusal(failure)) this.lostClaim.set({ code, before });
      const reading = this.reloadGifts();
      if (!before) throw failure;
      await reading;
      const gift = this.known()?.find(({ id }) => !before.some((known) => known.id === id));
      if (!gift) throw failure;
      this.lostClaim.set(undefined);
      return gift.earned;
    }
  }

  /** Reloads the gifts, otherwise the gift of one code would count for the next one. */
  private reloadGifts(): Promise<void> {
    this.known.set(undefined);
    return this.preloadGifts();
  }
}

/**
 * Claims receipts and promotion codes. If a response is lost, a retry (some browsers do it automatically) is refused,
 * because the code is already used. So compare the member's offers and points before and after, to detect a successful
 * claim.
 */
@Injectable({ providedIn: 'root' })
export class ClaimsService {
  private readonly api = inject(PunchhApiService);
  private readonly receipts = new Claims(() => this.loadPointsGiven(LoyaltyTransactionType.CHECKIN));
  /** A code gives an offer or points. */
  private readonly codes = new Claims(async () => {
    const gifts = await Promise.all([this.loadOffers(), this.loadPointsGiven(LoyaltyTransactionType.BONUS)]);
    return gifts.flat();
  });

  preloadGifts(kind: 'receipts' | 'codes'): Promise<void> {
    return this[kind].preloadGifts();
  }

  claimReceipt(receipt: ReceiptCode): Promise<PointsEarned> {
    return this.receipts.claim(receipt.bar_code, () => this.api.submitBarcodePunchh(receipt));
  }

  claimCode(code: string): Promise<PointsEarned> {
    return this.codes.claim(code, () => this.api.submitAppCodePunchh({ code }));
  }

  private async loadOffers(): Promise<Gift[]> {
    return (await this.api.getPunchhUserOffers(RELOAD)).map(({ reward_id }) => ({ id: reward_id, earned: {} }));
  }

  private async loadPointsGiven(type: LoyaltyTransactionType): Promise<Gift[]> {
    const events = (await this.api.getPunchhHistory()).filter(({ event_type, date }) => event_type === type && date);
    return events.map(({ date, event_value }) => ({
      id: date!.toISOString(),
      earned: { points_earned: parseInt(event_value ?? '') || undefined },
    }));
  }
}
