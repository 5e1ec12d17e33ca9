import { Injectable, inject } from '@angular/core';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { ActionName, Dispatched, dispatcher, PayloadOf } from '../state/dispatcher';
import { memberKey } from '../state/member';
import { StateKeeper } from '../state/state-keeper.service';
import { ApiHelper } from './api-helper.service';
import { ResponseCache } from './response-cache.service';

/**
 * Keeps the data of one member from the next person: what was asked for before a sign-out counts no more after it, in
 * whichever tab that was. A failed request is the caller's business.
 */
@Injectable({ providedIn: 'root' })
export class MemberSession {
  private readonly dispatch = dispatcher();
  private readonly keeper = inject(StateKeeper);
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
    this.takeInOtherSession();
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
    this.takeInOtherSession();
    return isSameSession() ? then(answer) : undefined;
  }

  /** The basket stays for the guest, or leaves with its member. */
  end({ withBasket = false } = {}): void {
    // First, so that no answer still under way is taken for the next person's.
    this.api.forgetAnswers();
    this.dispatch(Type.SESSION_ENDED, { withBasket });
  }

  /** Takes in what other tabs have changed. */
  takeInStored(): void {
    this.follow(() => this.keeper.takeIn());
  }

  /** Takes in who has signed in or out in another tab: a page in front, or one that has slept, may not know it yet. */
  takeInOtherSession(): void {
    this.follow(() => this.keeper.takeInSession());
  }

  /** When the member has left elsewhere, nothing that was loaded for her stays here. */
  private follow(takeIn: () => void): void {
    const member = memberKey(this.state().authentication);
    takeIn();
    const { authentication } = this.state();
    if (!member || member === memberKey(authentication)) return;
    if (!authentication) return this.end();
    this.api.forgetAnswers();
    this.dispatch(Type.MEMBER_CHANGED, undefined);
  }
}
