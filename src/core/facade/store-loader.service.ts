import { Injectable, NgZone, OnDestroy, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { Subscription, debounceTime, filter, firstValueFrom, fromEvent, merge, race, timer } from 'rxjs';
import { MemberSession } from '../api/member-session.service';
import { SessionEnd } from '../api/session-end.service';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { RootState } from '../state/root.reducers';
import { PERSISTED_STATE_KEY } from '../state/kept-state';
import { StateKeeper } from '../state/state-keeper.service';
import { storeText } from '../util/browser-storage';
import { failureRecord } from '../util/failure-record';
import { randomId } from '../util/trace-ids';
import { AppStateActions } from './app-state-actions.service';

const MIGRATED = 'has_migrated_to_v5';

/** Seconds in the background after which the phone app reloads user and basket. */
const LONG_PAUSE = 300;

/** After this time, pages open with the stored data, even if the platform hasn't responded. */
const LONGEST_START_MS = 3000;

const DOCUMENT_EVENTS = ['hidden', 'webkitHidden', 'visibilitychange', 'webkitvisibilitychange', 'msvisibilitychange'];
const WINDOW_EVENTS = ['blur', 'focusout', 'pagehide', 'focus', 'focusin', 'pageshow'];

/** Updates the stored state at the start, after a pause, and after changes in other tabs. */
@Injectable({ providedIn: 'root' })
export class StoreLoaderService implements OnDestroy {
  private readonly store = inject<Store<RootState>>(Store);
  private readonly state = inject(AppStateSelectors).now;
  private readonly actions = inject(AppStateActions);
  private readonly session = inject(MemberSession);
  private readonly keeper = inject(StateKeeper);
  private readonly sessionEnd = inject(SessionEnd);
  private readonly lifecycle = inject(AppLifecycle);
  private readonly zone = inject(NgZone);

  private readonly subs = new Subscription();
  private viewActive = CoreEnvironment.isMobileApp || !document.hidden;
  private backgroundedAt: number | null = null;
  private basketRefresh?: Promise<void>;
  private reading: Promise<unknown> = Promise.resolve();
  private profile: Promise<void> = Promise.resolve();

  /** Never rejects, because the app's start waits for it. Doesn't wait for the reload: see `waitUntilCurrent`. */
  async load(): Promise<Store<RootState>> {
    try {
      await this.moveToPlatformTokens();
      this.signOutWithoutToken();
      if (CoreEnvironment.kount) this.actions.setKountSessionId(randomId());
      this.reading = firstValueFrom(race(this.refresh(), timer(LONGEST_START_MS)));
      this.listenForStateChanges();
      this.listenForStorageChanges();
    } catch (error) {
      console.log('error configing store... ', failureRecord(error));
    }
    return this.store;
  }

  /** Resolves when the reload of member and basket has ended, at the latest after `LONGEST_START_MS`. */
  async waitUntilCurrent(): Promise<true> {
    await this.reading;
    return true;
  }

  /** Resolves when the stored member's profile was reloaded, however long that takes. Rejects if that fails. */
  waitForProfile(): Promise<void> {
    return this.profile;
  }

  ngOnDestroy(): void {
    this.subs.unsubscribe();
  }

  listenForStateChanges(): void {
    if (this.lifecycle.isNative) {
      this.subs.add(this.lifecycle.pause.subscribe(() => this.startPause()));
      this.subs.add(this.lifecycle.resume.subscribe(() => void this.endPause()));
      return;
    }
    const events = merge(
      ...DOCUMENT_EVENTS.map((name) => fromEvent(document, name)),
      ...WINDOW_EVENTS.map((name) => fromEvent(window, name)),
    );
    // After Back, the browser may show a cached page, although the member has changed in another tab.
    const kept = fromEvent<PageTransitionEvent>(window, 'pageshow').pipe(filter(({ persisted }) => persisted));
    this.subs.add(kept.subscribe(() => this.session.loadStoredSession()));
    // These events are frequent, and must not trigger change detection.
    this.zone.runOutsideAngular(() => {
      this.subs.add(events.pipe(debounceTime(500)).subscribe((event) => this.followView(event)));
    });
  }

  listenForStorageChanges(): void {
    this.subs.add(fromEvent<StorageEvent>(window, 'storage').subscribe((event) => this.followStorage(event)));
  }

  /** Exchanges a session of the older sign-in once. After a failure, the next launch tries again. */
  private async moveToPlatformTokens(): Promise<void> {
    if (localStorage.getItem(MIGRATED)) return;
    const { authentication: user, authenticationOauth: oauth } = this.state();
    if (CoreEnvironment.supportsAPIv5 && user?.authtoken && oauth?.refresh_token) {
      const { authtoken: token, refresh_token: refreshToken } = user;
      const { expires_at: expiresAt } = user;
      await this.actions.tokenSwap([
        { provider: 'olo', token, ...(refreshToken && { refreshToken }), expiresAt },
        {
          provider: 'cognito',
          token: oauth.access_token,
          refreshToken: oauth.refresh_token,
          expiresAt: oauth.expires_at,
        },
      ]);
      if (!this.state().authentication?.authToken?.token) return;
    }
    storeText(localStorage, MIGRATED, 'true');
  }

  /** Signs out a stored member without a platform token, because the platform would refuse every request. */
  private signOutWithoutToken(): void {
    const { authentication, authenticationOauth } = this.state();
    // Before the migration, the token may be missing because the exchange had no connection.
    const isMigrated = !!localStorage.getItem(MIGRATED);
    if (CoreEnvironment.supportsAPIv5 && authentication && isMigrated && !authenticationOauth?.token) {
      this.sessionEnd.report();
    }
  }

  /** Reloads member and basket. Without a connection, the stored ones stay. */
  private async refresh(): Promise<void> {
    this.profile = this.actions.refreshGorvelUser();
    await Promise.allSettled([this.profile, this.refreshBasket()]);
  }

  /** Reloads the basket, unless that is under way. */
  private refreshBasket(): Promise<void> {
    return (this.basketRefresh ??= this.actions.refreshBasket().finally(() => (this.basketRefresh = undefined)));
  }

  private startPause(): void {
    this.viewActive = false;
    this.backgroundedAt = Date.now() / 1000;
  }

  private async endPause(): Promise<void> {
    const away = Date.now() / 1000 - (this.backgroundedAt ?? 0);
    this.viewActive = true;
    this.backgroundedAt = null;
    if (away > LONG_PAUSE) await this.refresh();
  }

  private followView({ type, target }: Event): void {
    const isHidden = (target as { hidden?: unknown } | null)?.hidden === true;
    this.viewActive = !isHidden && !/blur|out|hide/.test(type);
    if (!this.viewActive) return;
    this.zone.run(() => {
      // An inactive page applies only changes of the session by other tabs. So load all other changes now.
      this.session.loadStoredState();
      if (this.keeper.isBasketOutdated()) this.refreshBasket().catch(() => undefined);
    });
  }

  private followStorage({ key }: StorageEvent): void {
    if (!this.viewActive && key?.includes(PERSISTED_STATE_KEY)) this.session.loadStoredSession();
  }
}
