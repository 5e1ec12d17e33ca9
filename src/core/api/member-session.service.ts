import { Injectable, inject } from '@angular/core';
import { ActionName, Dispatched, dispatcher, PayloadOf } from '../state/dispatcher';
import { ResponseCache } from './response-cache.service';

/**
 * Keeps the data of one member from the next person: what was asked for before a sign-out counts no more after it. A failed
 * request is the caller's business.
 */
@Injectable({ providedIn: 'root' })
export class MemberSession {
  private readonly dispatch = dispatcher();
  private readonly answers = inject(ResponseCache);

  /** Puts the answer into the store. The caller gets it in any case. */
  async putOwn<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    request: () => Promise<T>,
  ): Promise<Dispatched<T>> {
    const isSameSession = this.answers.sessionCheck();
    const payload = await request();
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
    return isSameSession() ? then(answer) : undefined;
  }
}
