import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/**
 * Passes the offer in the URL from the rewards page to its cards. The first card of the offer takes it and opens the
 * details. So they don't open again when the lists are reloaded.
 */
@Injectable({ providedIn: 'root' })
export class RewardParamsService {
  private readonly offerParamsSubject = new BehaviorSubject<string | null>(null);
  readonly offerParams$ = this.offerParamsSubject.asObservable();

  /** Stores the offer's keyword from the URL; `null` if there is none. */
  setOfferParams(keyword?: string | null): void {
    this.offerParamsSubject.next(keyword || null);
  }

  /** Returns `true` for the first card with the keyword of the offer. */
  takeOffer(keyword?: string | null): boolean {
    if (!keyword || keyword !== this.offerParamsSubject.value) return false;
    this.setOfferParams(null);
    return true;
  }
}
