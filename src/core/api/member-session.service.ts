import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { ActionName, Dispatched, dispatcher, PayloadOf } from '../state/dispatcher';
import { memberKey } from '../state/member';
import { otherSession, STORAGE_UPDATED } from '../state/persist-state.meta-reducer';
import { ApiHelper } from './api-helper.service';
import { ResponseCache } from './response-cache.service';

/**
 * Keeps the data of one member from the next person: what was asked for before a sign-out counts no more after it, in
 * whichever tab that was. A failed request is the caller's business.
 */
@Injectable({ providedIn: 'root' })
export class MemberSession {
  private readonly dispatch = dispatcher();
  private readonly store = inject(Store);
  private readonly state = inject(AppStateSelectors).now;
  private readonly api = inject(ApiHelper);
  private readonly answers = inject(ResponseCache);

  /** Puts the answer into the store. The caller gets it in any case. */
  async putOwn<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    request: () => Promise<T>,
  ): Promise<Dispatched<T>> {
    const isSameSession = this.answers.sessionCheck();
    const payload = await request();
    this.hearOfOther();
    if (isSameSession()) this.dispatch(type, payload);
    return { type, payload };
  }

  /** Goes on with the answer, and completes with what came of it; with nothing when the session has ended meanwhile. */
  async ifSameSession<T, Result>(
    request: () => Promise<T>,
    then: (answer: T) => Promise<Result> | Result,
  ): Promise<Result | undefined> {
    const isSameSession = this.answers.sessionCheck();
    const answer = await request();
    this.hearOfOther();
    return isSameSession() ? then(answer) : undefined;
  }

  /** The basket stays for the guest, or leaves with its member. */
  end({ withBasket = false } = {}): void {
    // First, so that no answer still under way is taken for the next person's.
    this.api.forgetAnswers();
    this.dispatch(Type.SESSION_ENDED, { withBasket });
  }

  /** Takes in what another tab has stored. If it has signed the member out, nothing that was loaded for her stays here. */
  takeInStored(): void {
    const member = memberKey(this.state().authentication);
    this.store.dispatch({ type: STORAGE_UPDATED, payload: true });
    const { authentication } = this.state();
    if (!member || member === memberKey(authentication)) return;
    if (!authentication) return this.end();
    this.api.forgetAnswers();
    this.dispatch(Type.MEMBER_CHANGED, undefined);
  }

  /** A page in front, or one that has slept, may not have taken in yet that another tab has changed the session. */
  hearOfOther(): void {
    if (otherSession()) this.takeInStored();
  }
}
