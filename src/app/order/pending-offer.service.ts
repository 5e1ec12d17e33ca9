import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRouteSnapshot } from '@angular/router';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { memberKey } from '../../core/state/member';
import { storeText } from '../../core/util/browser-storage';

const KEY = 'pendingOffer';
export const ADD_ITEMS = "Let's add any missing items to your bag so we can apply your discount.";

/** An offer as a URL names it: by its id or its keyword. */
export interface OfferName {
  id?: string | null;
  keyword?: string | null;
}

interface PendingOffer extends OfferName {
  /** The basket and its lines when the offer was requested. `null` if there was no basket. */
  basket: string | null;
  lines: number[];
  /** The lines at the last attempt to apply the offer; `undefined` before the first. */
  tried?: number[];
  /** `null` until the guest signs in. */
  member: string | null;
}

/** Returns the offer that a URL names for the bag; `null` if there is none. */
export function offerInAddress({
  paramMap,
  queryParamMap,
}: Pick<ActivatedRouteSnapshot, 'paramMap' | 'queryParamMap'>): OfferName | null {
  const id = paramMap.get('offerId') ?? queryParamMap.get('rewardFlowId');
  const keyword = queryParamMap.get('offerParam');
  return id || keyword ? { id, keyword } : null;
}

/**
 * Stores the offer that the guest wants to apply, also during a reload or at another restaurant. The offer is pending
 * until the bag has applied or refused it, or the guest gives up.
 */
@Injectable({ providedIn: 'root' })
export class PendingOfferService {
  private readonly selectors = inject(AppStateSelectors);
  private readonly state = this.selectors.now;
  private readonly kept = signal(JSON.parse(sessionStorage.getItem(KEY) ?? 'null') as PendingOffer | null);
  private readonly member = computed(() => memberKey(this.state().authentication));

  /** The pending offer, unless it belongs to another member. */
  readonly offer = computed(() => {
    const offer = this.kept();
    return offer?.member && offer.member !== this.member() ? null : offer;
  });

  constructor() {
    // A guest's offer belongs to the member who signs in next, and not to later ones.
    this.selectors.authentication.pipe(takeUntilDestroyed()).subscribe((user) => {
      const offer = this.kept();
      if (offer && !offer.member) this.keep({ ...offer, member: memberKey(user) });
    });
  }

  /** Stores a requested offer, which the bag applies as soon as possible. */
  begin({ id, keyword }: OfferName, { tried }: Pick<PendingOffer, 'tried'> = {}): void {
    const { basket } = this.state();
    const lines = this.linesBeforeRequest(id) ?? this.linesNow();
    this.keep({ id, keyword, lines, tried, basket: basket?.id ?? null, member: this.member() });
  }

  /** Marks an attempt to apply the offer. If it fails, the next one follows after a line is added. */
  markAttempt(id: OfferName['id']): void {
    this.begin({ id }, { tried: this.linesNow() });
  }

  /** Returns the offer if an attempt to apply it is due, else `null`. */
  offerToApply(): OfferName | null {
    const tried = this.offer()?.tried;
    return !tried || this.linesNow().some((id) => !tried.includes(id)) ? this.offer() : null;
  }

  /** Returns the lines that the bag had before the guest requested this offer; `undefined` if they aren't known. */
  linesBeforeRequest(id: OfferName['id']): number[] | undefined {
    const offer = this.offer();
    const isSameBag = !offer?.basket || offer.basket === this.state().basket?.id;
    return offer && offer.id === id && isSameBag ? offer.lines : undefined;
  }

  end(): void {
    this.keep(null);
  }

  private linesNow(): number[] {
    return (this.state().basket?.products ?? []).map(({ id }) => id);
  }

  private keep(offer: PendingOffer | null): void {
    this.kept.set(offer);
    storeText(sessionStorage, KEY, JSON.stringify(offer));
  }
}
