import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/**
 * Carries the offer that an address names from the rewards page to its cards. The first card of that offer takes it and
 * opens its details; after that it is gone, so that nothing opens again when the lists are built anew.
 */
@Injectable({ providedIn: 'root' })
export class RewardParamsService {
  private readonly offerParamsSubject = new BehaviorSubject<string | null>(null);
  readonly offerParams$ = this.offerParamsSubject.asObservable();

  /** For the page, at each visit and each change of its address. */
  setOfferParams(keyword?: string | null): void {
    this.offerParamsSubject.next(keyword || null);
  }

  /** True for the first who asks with the keyword that is waited for. */
  takeOffer(keyword?: string | null): boolean {
    if (!keyword || keyword !== this.offerParamsSubject.value) return false;
    this.setOfferParams(null);
    return true;
  }
}
