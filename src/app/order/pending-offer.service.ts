import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRouteSnapshot } from '@angular/router';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { memberKey } from '../../core/state/member';
import { keepText } from '../../core/util/browser-storage';

const KEY = 'pendingOffer';
export const ADD_ITEMS = "Let's add any missing items to your bag so we can apply your discount.";

/** An offer, as an address names it: by its number, or by its keyword. */
export interface OfferName {
  id?: string | null;
  keyword?: string | null;
}

interface PendingOffer extends OfferName {
  /** The bag with which somebody set out for it, and its lines; null when there was none yet. */
  basket: string | null;
  lines: number[];
  /** The lines with which it was tried last; none at all before the first try. */
  tried?: number[];
  /** Null for a guest. */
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

/**
 * The offer for which somebody fills her bag. It waits, through a reload and at another restaurant too, until the bag has
 * applied it, has told why not, or she gives it up.
 */
@Injectable({ providedIn: 'root' })
export class PendingOfferService {
  private readonly selectors = inject(AppStateSelectors);
  private readonly state = this.selectors.now;
  private readonly kept = signal(JSON.parse(sessionStorage.getItem(KEY) ?? 'null') as PendingOffer | null);
  private readonly member = computed(() => memberKey(this.state().authentication));

  /** Nothing when it is another member's. */
  readonly offer = computed(() => {
    const offer = this.kept();
    return offer?.member && offer.member !== this.member() ? null : offer;
  });

  constructor() {
    // What a guest has asked for belongs to her when she signs in, and not to the next member.
    this.selectors.authentication.pipe(takeUntilDestroyed()).subscribe((user) => {
      const offer = this.kept();
      if (offer && !offer.member) this.keep({ ...offer, member: memberKey(user) });
    });
  }

  /** Somebody has followed a link to it: the bag tries it as soon as it can. */
  begin({ id, keyword }: OfferName, { tried }: Pick<PendingOffer, 'tried'> = {}): void {
    const { basket } = this.state();
    const lines = this.linesBefore(id) ?? this.linesNow();
    this.keep({ id, keyword, lines, tried, basket: basket?.id ?? null, member: this.member() });
  }

  /** The bag tries it now. If it lacks something, the next try follows when something has come in. */
  beginTry(id: OfferName['id']): void {
    this.begin({ id }, { tried: this.linesNow() });
  }

  /** The offer, if it is time to try it. */
  due(): OfferName | null {
    const tried = this.offer()?.tried;
    return !tried || this.linesNow().some((id) => !tried.includes(id)) ? this.offer() : null;
  }

  /** The lines that were in the bag before somebody set out for this offer; nothing when nobody did. */
  linesBefore(id: OfferName['id']): number[] | undefined {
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
    keepText(sessionStorage, KEY, JSON.stringify(offer));
  }
}
