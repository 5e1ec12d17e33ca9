import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot } from '@angular/router';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { memberKey } from '../../../core/state/member';
import { keepText } from '../../../core/util/browser-storage';

const KEY = 'pendingOffer';

/** An offer, as an address names it: by its number, or by its keyword. */
export interface OfferName {
  id?: string | null;
  keyword?: string | null;
}

interface PendingOffer extends OfferName {
  /** The bag takes it up by itself as soon as something has come in. The pages of other offers lead back to it. */
  isWaiting: boolean;
  /** The lines that were in the bag before. */
  lines: number[];
  /** Null when there was none yet. */
  basket: string | null;
  /** Null for a guest who has followed a link. */
  member: string | null;
}

/** The offer that an address asks the bag to take. */
export function offerInAddress({
  paramMap,
  queryParamMap,
}: Pick<ActivatedRouteSnapshot, 'paramMap' | 'queryParamMap'>): OfferName | null {
  const id = paramMap.get('offerId') ?? queryParamMap.get('rewardFlowId');
  const keyword = queryParamMap.get('offerParam');
  return id || keyword ? { id, keyword } : null;
}

/** Remembers, through a reload too, for which offer the bag is being filled. */
@Injectable({ providedIn: 'root' })
export class PendingOfferService {
  private readonly state = inject(AppStateSelectors).now;

  /** Whoever goes on for the same offer keeps the lines from which she set out; one that waits looks for newer ones. */
  begin({ id, keyword }: OfferName, { isWaiting = false } = {}): void {
    const { basket, authentication } = this.state();
    const before = isWaiting ? undefined : this.linesBefore(id);
    const lines = before ?? (basket?.products ?? []).map((line) => line.id);
    const member = memberKey(authentication);
    this.keep({ id, keyword, isWaiting, lines, basket: basket?.id ?? null, member });
  }

  /** The offer that waits, once it lacks nothing more: an item has come in since, the bag itself, or the guest has signed in. */
  waiting(): OfferName | null {
    const offer = this.read();
    const { basket, authentication } = this.state();
    if (!offer?.isWaiting || !basket) return null;
    const hasSignedIn = !offer.member && !!authentication;
    return !offer.basket || hasSignedIn || basket.products.some(({ id }) => !offer.lines.includes(id)) ? offer : null;
  }

  /** The bag has it in hand: it waits no more. */
  takeUp(): void {
    const offer = this.read();
    if (offer) this.keep({ ...offer, isWaiting: false });
  }

  /** The lines that were in the bag before somebody set out for this offer; nothing when nobody did. */
  linesBefore(id: OfferName['id']): number[] | undefined {
    const offer = this.read();
    return offer && offer.id === id ? offer.lines : undefined;
  }

  end(): void {
    sessionStorage.removeItem(KEY);
  }

  /** Nothing once another order has begun, or another member has signed in. */
  private read(): PendingOffer | null {
    const offer = JSON.parse(sessionStorage.getItem(KEY) ?? 'null') as PendingOffer | null;
    const { basket, authentication } = this.state();
    if (offer?.basket && offer.basket !== basket?.id) return null;
    return offer?.member && offer.member !== memberKey(authentication) ? null : offer;
  }

  private keep(offer: PendingOffer): void {
    keepText(sessionStorage, KEY, JSON.stringify(offer));
  }
}
