/*
 * Starts the analytics providers and hands them each report of the event state, and submits a
 * referral token along with the basket. The constructor begins loading the enabled providers at
 * once, but starts them and the token tracking after a delay. init() waits for that loading,
 * starts all the providers in the list, drops the unusable ones and, on its first run, subscribes
 * to the reports. The token lives in the state; `rwgToken` and `basket` are copies, kept up to
 * date by subscriptions, that handleRWG() reads.
 */
import { DOCUMENT, DestroyRef, Injectable, Injector, Type, inject, runInInjectionContext } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { Observable, filter, firstValueFrom, timer } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Basket } from '../models/basket.model';
import { LastingCode } from '../native/lasting-code.service';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { EventStateSelectors } from '../state/event-state-selectors.service';
import { FirstPage } from '../util/first-page.service';
import { Logger } from '../util/logger.service';
import type { AnalyticsProviderBase } from './analytics-provider.base';

/** The delay for code that the first page doesn't need. */
const START_DELAY_MS = 2500;
const UNKNOWN_REFERRAL = 14;

/**
 * Passes events to the analytics providers. If Reserve with Google has sent the guest, also sends its token to the
 * platform: for the first basket, and at each checkout while the state has the token.
 */
@Injectable({ providedIn: 'root' })
export class TrackingEventService {
  analyticProviders: AnalyticsProviderBase[] = [];
  /**
   * Empty while there is no token. To remove the token, change the state, since the next value
   * from there overwrites this copy.
   */
  rwgToken = '';
  initialized = false;

  private readonly platform = inject(Platform);
  private readonly events = inject(EventStateSelectors);
  private readonly eventActions = inject(EventStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly ordering = inject(OloOrderingService);
  private readonly document = inject(DOCUMENT);
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly code = inject(LastingCode);
  private readonly logger = new Logger('TrackingEventService');
  /**
   * Must stay below the fields that addOwnProviders() uses, because fields are set from top to
   * bottom and this call starts immediately. It catches loading errors, so init() can await it
   * without a `catch`.
   */
  private readonly ownProviders = this.addOwnProviders();
  /**
   * Read at creation, because the address may have lost its token by the time the delayed tracking
   * starts.
   */
  private readonly firstToken = tokenIn(inject(FirstPage).address);
  private basket?: Basket | null;

  constructor() {
    const later = (step: () => Promise<void>) =>
      timer(START_DELAY_MS)
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => void step());
    // Scheduled before init() with the same delay, so the token is set before earlier reports are
    // passed on. Otherwise an earlier click on checkout would find no token.
    if (CoreEnvironment.canTrackRWGToken) later(() => this.initRWGTokenTracking());
    if (!CoreEnvironment.disableAnalyticsAutoInit) later(() => this.init());
  }

  /**
   * Starts the providers, and removes those that can't be used. The first call must include the brand's provider,
   * because this call also passes on earlier events.
   */
  async init(providers: AnalyticsProviderBase[] = []): Promise<void> {
    await this.platform.ready();
    await this.ownProviders;
    this.analyticProviders.push(...providers);
    // Another call of init() may add providers during the wait below. Only those asked here are
    // judged: if A and B were asked, B failed and C was added meanwhile, the list becomes A and C.
    const asked = [...this.analyticProviders];
    const starts = asked.map((provider) =>
      this.code
        .fetch(() => provider.initProvider())
        .catch((failure) => this.logger.error('An analytics provider could not be started', failure)),
    );
    await Promise.all(starts);
    const unusable = asked.filter((provider) => !provider.hasInitialized());
    this.analyticProviders = this.analyticProviders.filter((provider) => !unusable.includes(provider));
    if (!this.initialized) this.watchEvents();
    else if (!CoreEnvironment.production) {
      console.warn(
        '(this message will not be shown in production) TrackingEventService init was called more than once! ' +
          'If this was intentional, carry on',
      );
    }
  }

  /** Reports to the platform who has sent the guest. */
  handleRWG(): void {
    if (!this.rwgToken || !this.basket) return;
    this.ordering.submitBasketReferralCode(this.basket, this.rwgToken).catch((failure) => {
      this.logger.error('The referral was refused', failure);
      // With this code the token is dropped from the state, so later checkouts don't submit it
      // again. After another failure it stays, and the next checkout tries once more.
      if (failure?.error?.code === UNKNOWN_REFERRAL) this.eventActions.setRWGToken(null);
    });
  }

  async initRWGTokenTracking(): Promise<void> {
    const untilDestroyed = <T>(stream: Observable<T>) => stream.pipe(takeUntilDestroyed(this.destroyRef));
    this.eventActions.setRWGToken(tokenIn(this.document.location) ?? this.firstToken);
    untilDestroyed(this.events.rwgToken).subscribe((token) => (this.rwgToken = token ?? ''));
    // Subscribed before the wait below, so that `basket` is filled when handleRWG() runs.
    untilDestroyed(this.selectors.basket).subscribe((basket) => (this.basket = basket));
    // Waits for the first basket that isn't null. If the service is destroyed before, the stream
    // completes without a value, and the default prevents a rejection.
    await firstValueFrom(untilDestroyed(this.selectors.basket).pipe(filter(Boolean)), { defaultValue: null });
    this.handleRWG();
  }

  /** Loads and adds the providers that the settings enable. */
  private async addOwnProviders(): Promise<void> {
    const { enableGTMTracking, enableFirebaseAnalytics } = CoreEnvironment;
    // The providers call inject() in their fields, which needs an injection context, and that is
    // gone after the `await` of the import.
    const add = (Provider: Type<AnalyticsProviderBase>) =>
      this.analyticProviders.push(runInInjectionContext(this.injector, () => new Provider()));
    try {
      if (enableGTMTracking) add((await this.code.fetch(() => import('./gorvel-gtm.service'))).GorvelGtmService);
      if (!enableFirebaseAnalytics) return;
      const file = await this.code.fetch(() => import('./gorvel-firebase-analytics.service'));
      add(file.GorvelFirebaseAnalyticsService);
    } catch (failure) {
      this.logger.error('An analytics provider could not be loaded', failure);
    }
  }

  private watchEvents(): void {
    this.initialized = true;
    // The order matters: a click on checkout submits the referral while the token is there, and an
    // order removes the token after the providers have got the report. The list is read anew for
    // each report, so providers added by a later init() are included.
    this.eventActions.reports.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((report) => {
      if (report.name === 'checkoutClicked') this.handleRWG();
      for (const provider of this.analyticProviders) provider.takeReport(report);
      if (report.name === 'checkout') this.eventActions.setRWGToken(null);
    });
  }
}

/**
 * Reads the query, not the fragment: "?rwg_token=abc" gives "abc". A missing token gives `null`,
 * but "?rwg_token=" gives an empty text, which handleRWG() treats as no token.
 */
function tokenIn({ search }: URL | Location): string | null {
  return new URLSearchParams(search).get('rwg_token');
}
