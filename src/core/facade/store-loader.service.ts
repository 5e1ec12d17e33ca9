import { Injectable, NgZone, OnDestroy, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { Subscription, debounceTime, firstValueFrom, fromEvent, merge, race, timer } from 'rxjs';
import { v4 as uuid } from 'uuid';
import { MemberSession } from '../api/member-session.service';
import { Basket } from '../models/basket.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { PERSISTED_STATE_KEY, parsePersistedState } from '../state/persist-state.meta-reducer';
import { RootState } from '../state/root.reducers';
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
  private readonly lifecycle = inject(AppLifecycle);
  private readonly zone = inject(NgZone);

  private readonly subs = new Subscription();
  private viewActive = CoreEnvironment.isMobileApp || !document.hidden;
  private backgroundedAt: number | null = null;
  /** Another tab changed the basket while this page was not in front. */
  private basketMarkedForRefresh = false;
  private reading: Promise<unknown> = Promise.resolve();

  /** The app's start waits for this, so it always resolves. What was kept is only being read anew by then: see `isCurrent`. */
  async load(): Promise<Store<RootState>> {
    try {
      await this.moveToPlatformTokens();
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

  /** What cannot be had anew stays as it was kept. */
  private async refresh(): Promise<void> {
    const requests = [this.actions.refreshGorvelUser(), this.actions.refreshBasket()];
    await Promise.allSettled(requests);
  }

  private paused(): void {
    this.viewActive = false;
    this.backgroundedAt = seconds();
  }

  private async resumed(): Promise<void> {
    const away = seconds() - (this.backgroundedAt ?? 0);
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
      this.takeInStored(localStorage.getItem(PERSISTED_STATE_KEY));
      if (!this.basketMarkedForRefresh) return;
      this.basketMarkedForRefresh = false;
      this.actions.refreshBasket().catch(() => undefined);
    });
  }

  private storageChanged({ key, oldValue, newValue }: StorageEvent): void {
    if (this.viewActive || !key?.includes(PERSISTED_STATE_KEY)) return;
    const [before, after] = [oldValue, newValue].map((text) => JSON.stringify(storedBasket(text)));
    if (before !== after) this.basketMarkedForRefresh = true;
    this.takeInStored(newValue);
  }

  private takeInStored(text: string | null): void {
    // Read first: taking in the stored state writes into the basket's own record.
    const own = fingerprint(this.state().basket);
    this.session.takeInStored();
    if (text && own !== fingerprint(storedBasket(text))) this.basketMarkedForRefresh = true;
  }
}

function seconds(): number {
  return Math.floor(Date.now() / 1000);
}

/** The basket in the text that another tab wrote; none when that text is missing or damaged. */
function storedBasket(text: string | null): Basket | null | undefined {
  try {
    return text ? parsePersistedState(text).appState?.basket : undefined;
  } catch {
    return undefined;
  }
}

/** What tells whether two tabs hold the same basket. */
function fingerprint(basket?: Basket | null): string {
  const { subtotal, id, vendorid, total, appliedrewards } = basket ?? {};
  return JSON.stringify([subtotal, id, vendorid, total, appliedrewards?.length]);
}
