import { Injectable, NgZone, OnDestroy, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { Subscription, debounceTime, filter, firstValueFrom, fromEvent, merge, race, timer } from 'rxjs';
import { v4 as uuid } from 'uuid';
import { MemberSession } from '../api/member-session.service';
import { SessionEnd } from '../api/session-end.service';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { RootState } from '../state/root.reducers';
import { PERSISTED_STATE_KEY } from '../state/kept-state';
import { keepText } from '../util/browser-storage';
import { failureRecord } from '../util/failure-record';
import { AppStateActions } from './app-state-actions.service';

const MIGRATED = 'has_migrated_to_v5';

/** Seconds in the background after which the phone app asks for user and basket again. */
const LONG_PAUSE = 300;

/** A platform that doesn't answer must not keep the pages shut: after this long they open with what was kept. */
const LONGEST_START_MS = 3000;

const DOCUMENT_EVENTS = ['hidden', 'webkitHidden', 'visibilitychange', 'webkitvisibilitychange', 'msvisibilitychange'];
const WINDOW_EVENTS = ['blur', 'focusout', 'pagehide', 'focus', 'focusin', 'pageshow'];

/** Makes the kept state current, and keeps it so. */
@Injectable({ providedIn: 'root' })
export class StoreLoaderService implements OnDestroy {
  private readonly store = inject<Store<RootState>>(Store);
  private readonly state = inject(AppStateSelectors).now;
  private readonly actions = inject(AppStateActions);
  private readonly session = inject(MemberSession);
  private readonly sessionEnd = inject(SessionEnd);
  private readonly lifecycle = inject(AppLifecycle);
  private readonly zone = inject(NgZone);

  private readonly subs = new Subscription();
  private viewActive = CoreEnvironment.isMobileApp || !document.hidden;
  private backgroundedAt: number | null = null;
  /** Another tab has changed the basket, which comes from storage without its lines. */
  private basketMarkedForRefresh = false;
  private reading: Promise<unknown> = Promise.resolve();
  private profile: Promise<void> = Promise.resolve();

  /** The app's start waits for this, so it always resolves. What was kept is only being read anew by then: see `isCurrent`. */
  async load(): Promise<Store<RootState>> {
    try {
      await this.moveToPlatformTokens();
      this.leaveWithoutToken();
      if (CoreEnvironment.kount) this.actions.setKountSessionId(uuid());
      this.reading = firstValueFrom(race(this.refresh(), timer(LONGEST_START_MS)));
      this.listenForStateChanges();
      this.listenForStorageChanges();
    } catch (error) {
      console.log('error configing store... ', failureRecord(error));
    }
    return this.store;
  }

  /** Answers once the kept member and bag have been read anew, or can't be had soon. */
  async isCurrent(): Promise<true> {
    await this.reading;
    return true;
  }

  /** Answers once the kept member's profile has been read anew, however long that takes. Fails when it can't be had. */
  profileRead(): Promise<void> {
    return this.profile;
  }

  ngOnDestroy(): void {
    this.subs.unsubscribe();
  }

  listenForStateChanges(): void {
    if (this.lifecycle.isNative) {
      this.subs.add(this.lifecycle.pause.subscribe(() => this.paused()));
      this.subs.add(this.lifecycle.resume.subscribe(() => this.resumed()));
      return;
    }
    const events = merge(
      ...DOCUMENT_EVENTS.map((name) => fromEvent(document, name)),
      ...WINDOW_EVENTS.map((name) => fromEvent(window, name)),
    );
    // The browser keeps a page as it was left, and shows it again before anybody could look who is signed in by now.
    const kept = fromEvent<PageTransitionEvent>(window, 'pageshow').pipe(filter(({ persisted }) => persisted));
    this.subs.add(kept.subscribe(() => this.follow(() => this.session.takeInOtherSession())));
    // These come with every tap: only what follows from them is the page's business.
    this.zone.runOutsideAngular(() => {
      this.subs.add(events.pipe(debounceTime(500)).subscribe((event) => this.viewChanged(event)));
    });
  }

  listenForStorageChanges(): void {
    this.subs.add(fromEvent<StorageEvent>(window, 'storage').subscribe((event) => this.storageChanged(event)));
  }

  /** A session of the older sign-in is exchanged once. After a failed exchange the next launch tries again. */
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
    keepText(localStorage, MIGRATED, 'true');
  }

  /** Signs out a stored member without a platform token, because the platform would refuse every request. */
  private leaveWithoutToken(): void {
    const { authentication, authenticationOauth } = this.state();
    // Until then the exchange of an older session may have failed for want of a connection.
    const isMigrated = !!localStorage.getItem(MIGRATED);
    if (CoreEnvironment.supportsAPIv5 && authentication && isMigrated && !authenticationOauth?.token) {
      this.sessionEnd.tell();
    }
  }

  /** What cannot be had anew stays as it was kept. */
  private async refresh(): Promise<void> {
    this.profile = this.actions.refreshGorvelUser();
    await Promise.allSettled([this.profile, this.actions.refreshBasket()]);
  }

  private paused(): void {
    this.viewActive = false;
    this.backgroundedAt = Date.now() / 1000;
  }

  private async resumed(): Promise<void> {
    const away = Date.now() / 1000 - (this.backgroundedAt ?? 0);
    this.viewActive = true;
    this.backgroundedAt = null;
    if (away > LONG_PAUSE) await this.refresh();
  }

  private viewChanged({ type, target }: Event): void {
    const isHidden = (target as { hidden?: unknown } | null)?.hidden === true;
    this.viewActive = !isHidden && !/blur|out|hide/.test(type);
    if (!this.viewActive) return;
    this.zone.run(() => {
      // A page that sleeps hears of no change, and one that seems to be in front doesn't listen.
      this.follow(() => this.session.takeInStored());
      if (!this.basketMarkedForRefresh) return;
      this.basketMarkedForRefresh = false;
      this.actions.refreshBasket().catch(() => undefined);
    });
  }

  private storageChanged({ key }: StorageEvent): void {
    if (!this.viewActive && key?.includes(PERSISTED_STATE_KEY)) this.follow(() => this.session.takeInOtherSession());
  }

  private follow(takeIn: () => void): void {
    const { basket } = this.state();
    takeIn();
    if (this.state().basket !== basket) this.basketMarkedForRefresh = true;
  }
}
