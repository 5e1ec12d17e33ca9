import { Injectable, inject } from '@angular/core';
import { MemberSession } from '../core/api/member-session.service';
import { LoyaltyTransactionType } from '../core/models/loyalty-transaction';
import { memberOwned } from '../core/state/member-owned';
import { isRefusal } from '../core/util/ordering-failure';
import { ANEW, PointsEarned, PunchhApiService, ReceiptCode } from './punchh-api.service';

/** Something that the member was given: what tells it from the rest, and what came with it. */
interface Gift {
  id: string | number;
  earned: PointsEarned;
}

/** Receipts, or promotion codes: whatever is good once and brings the member something that can be seen afterwards. */
class Claims {
  private readonly session = inject(MemberSession);
  private readonly known = memberOwned<Gift[]>();
  /** A code of which nobody knows what became, and what she had before its first try. */
  private readonly unsure = memberOwned<{ code: string; before?: Gift[] }>();

  constructor(private readonly readGifts: () => Promise<Gift[]>) {}

  /** Reads what she has before something is claimed. Nobody waits for it, and without it a claim works as well. */
  async lookAhead(): Promise<void> {
    await this.session.ifSameSession(this.readGifts, (gifts) => this.known.set(gifts)).catch(() => undefined);
  }

  async claim(code: string, send: () => Promise<PointsEarned>): Promise<PointsEarned> {
    try {
      const earned = await send();
      this.unsure.set(undefined);
      void this.readAnew();
      return earned;
    } catch (failure) {
      const earlier = this.unsure();
      const before = earlier?.code === code ? earlier.before : this.known();
      if (!isRefusal(failure)) this.unsure.set({ code, before });
      const reading = this.readAnew();
      if (!before) throw failure;
      await reading;
      const gift = this.known()?.find(({ id }) => !before.some((known) => known.id === id));
      if (!gift) throw failure;
      this.unsure.set(undefined);
      return gift.earned;
    }
  }

  /** Whatever came of one code must not be taken for what the next one brings. */
  private readAnew(): Promise<void> {
    this.known.set(undefined);
    return this.lookAhead();
  }
}

/**
 * Claims what receipts and promotion codes are worth. An answer may be lost after the member was given it, and the next try is
 * refused, as the code is used; some browsers make that try by themselves. So what she has says whether it was she who got it.
 */
@Injectable({ providedIn: 'root' })
export class ClaimsService {
  private readonly api = inject(PunchhApiService);
  private readonly receipts = new Claims(() => this.pointsGiven(LoyaltyTransactionType.CHECKIN));
  /** Some bring an offer, some points. */
  private readonly codes = new Claims(async () => {
    const gifts = await Promise.all([this.offers(), this.pointsGiven(LoyaltyTransactionType.BONUS)]);
    return gifts.flat();
  });

  lookAhead(kind: 'receipts' | 'codes'): Promise<void> {
    return this[kind].lookAhead();
  }

  claimReceipt(receipt: ReceiptCode): Promise<PointsEarned> {
    return this.receipts.claim(receipt.bar_code, () => this.api.submitBarcodePunchh(receipt));
  }

  claimCode(code: string): Promise<PointsEarned> {
    return this.codes.claim(code, () => this.api.submitAppCodePunchh({ code }));
  }

  private async offers(): Promise<Gift[]> {
    return (await this.api.getPunchhUserOffers(ANEW)).map(({ reward_id }) => ({ id: reward_id, earned: {} }));
  }

  private async pointsGiven(type: LoyaltyTransactionType): Promise<Gift[]> {
    const events = (await this.api.getPunchhHistory()).filter(({ event_type, date }) => event_type === type && date);
    return events.map(({ date, event_value }) => ({
      id: date!.toISOString(),
      earned: { points_earned: parseInt(event_value ?? '') || undefined },
    }));
  }
}
