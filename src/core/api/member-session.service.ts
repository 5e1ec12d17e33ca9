import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { ActionName, Dispatched, dispatcher, PayloadOf } from '../state/dispatcher';
import { memberKey } from '../state/member';
import { StateKeeper } from '../state/state-keeper.service';
import { markAsHandled } from '../util/handled-failure';
import { ApiHelper } from './api-helper.service';
import { ResponseCache } from './response-cache.service';

/**
 * Separates the data of successive members: ignores responses to requests from before a sign-out, also in another tab.
 * Failed requests reject as usual.
 */
@Injectable({ providedIn: 'root' })
export class MemberSession {
  private readonly dispatch = dispatcher();
  private readonly keeper = inject(StateKeeper);
  private readonly state = inject(AppStateSelectors).now;
  private readonly api = inject(ApiHelper);
  private readonly answers = inject(ResponseCache);
  /** The member who has signed in last, also after their sign-out. */
  private lastMember: string | null = null;

  constructor() {
    const members = inject(AppStateSelectors).authentication.pipe(map(memberKey), takeUntilDestroyed());
    members.subscribe((member) => (this.lastMember = member ?? this.lastMember));
  }

  /** Stores the response if the session is still the same. Always returns it. */
  async putOwn<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    request: () => Promise<T>,
  ): Promise<Dispatched<T>> {
    const isSameSession = this.answers.sessionCheck();
    const payload = await request();
    this.loadStoredSession();
    if (isSameSession()) this.dispatch(type, payload);
    return { type, payload };
  }

  /** Passes the response to `then` and returns its result; `undefined` if the session has ended meanwhile. */
  async ifSameSession<T, Result>(
    request: () => Promise<T>,
    then: (answer: T) => Promise<Result> | Result,
  ): Promise<Result | undefined> {
    const isSameSession = this.answers.sessionCheck();
    const answer = await request();
    this.loadStoredSession();
    return isSameSession() ? then(answer) : undefined;
  }

  /**
   * Returns the result of a member's step that an alert will report. If the session ends meanwhile, rejects with a failure
   * that no alert shows, because the next person would read it.
   */
  async whileSignedIn<T>(step: () => Promise<T>): Promise<T> {
    const isSameSession = this.answers.sessionCheck();
    const [outcome] = await Promise.allSettled([step()]);
    this.loadStoredSession();
    if (!isSameSession()) {
      const failure = new Error('The member has signed out.');
      markAsHandled(failure);
      throw failure;
    }
    if (outcome.status === 'rejected') throw outcome.reason;
    return outcome.value;
  }

  /**
   * Returns a function that checks whether the guest is still the same. At a kiosk, the guest changes after each visit;
   * on other devices, only when another member signs in after the current one.
   */
  guestCheck(): () => boolean {
    const isSameSession = this.answers.sessionCheck();
    const member = memberKey(this.state().authentication);
    return () => isSameSession() || (!CoreEnvironment.isKiosk && (!member || member === this.lastMember));
  }

  /** Ends the session. `withBasket` also deletes the basket. */
  end({ withBasket = false } = {}): void {
    // Do this first, so that pending responses don't count for the next member.
    this.api.clearResponses();
    this.dispatch(Type.SESSION_ENDED, { withBasket });
  }

  /** Applies the changes of other tabs, like `StateKeeper.loadStored`. */
  loadStoredState(): void {
    this.follow(() => this.keeper.loadStored());
  }

  /** Applies another tab's sign-in, sign-out or new token, which this page may not have applied yet. */
  loadStoredSession(): void {
    this.follow(() => this.keeper.loadStoredSession());
  }

  /** If the member has changed in another tab, deletes what was loaded for the previous one. */
  private follow(load: () => void): void {
    const member = memberKey(this.state().authentication);
    load();
    const { authentication } = this.state();
    if (!member || member === memberKey(authentication)) return;
    if (!authentication) return this.end();
    this.api.clearResponses();
    this.dispatch(Type.MEMBER_CHANGED, undefined);
  }
}
