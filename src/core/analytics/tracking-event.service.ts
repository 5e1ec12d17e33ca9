import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { Observable, filter, firstValueFrom, timer } from 'rxjs';
import { failureRecord } from '../api/failure-record';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Basket } from '../models/basket.model';
import { ANALYTICS_OPERATIONS, AnalyticsProvider } from '../providers/analytics-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { EventStateSelectors } from '../state/event-state-selectors.service';
import { Logger } from '../util/logger.service';

/** What is not needed for the first page waits this long. */
const START_DELAY_MS = 2500;
const UNKNOWN_REFERRAL = 14;

/**
 * Hands every event that a page reports to the analytics providers. It also brings the token with which Reserve with Google
 * sends a guest to the platform, once she has a basket and again at each checkout, until the order is placed.
 */
@Injectable({ providedIn: 'root' })
export class TrackingEventService {
  analyticProviders: AnalyticsProvider[] = [];
  rwgToken = '';
  initialized = false;

  private readonly platform = inject(Platform);
  private readonly events = inject(EventStateSelectors);
  private readonly eventActions = inject(EventStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly ordering = inject(OloOrderingService);
  private readonly document = inject(DOCUMENT);
  private readonly destroyRef = inject(DestroyRef);
  private readonly logger = new Logger('TrackingEventService');
  private basket?: Basket | null;

  constructor() {
    const later = (step: () => Promise<void>) =>
      timer(START_DELAY_MS)
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => void step());
    if (CoreEnvironment.canTrackRWGToken) later(() => this.initRWGTokenTracking());
    if (!CoreEnvironment.disableAnalyticsAutoInit) later(() => this.init());
  }

  /** Makes further providers ready. Those that cannot be used are dropped for good. */
  async init(providers?: AnalyticsProvider[]): Promise<void> {
    await this.platform.ready();
    this.analyticProviders.push(...(providers ?? []));
    const asked = [...this.analyticProviders];
    await Promise.allSettled(asked.map(async (provider) => provider.initProvider()));
    const unusable = asked.filter(({ hasInitialized }) => !hasInitialized);
    this.analyticProviders = this.analyticProviders.filter((provider) => !unusable.includes(provider));
    if (!this.initialized) this.watchEvents();
    else if (!CoreEnvironment.production) {
      console.warn(
        '(this message will not be shown in production) TrackingEventService init was called more than once! ' +
          'If this was intentional, carry on',
      );
    }
  }

  /** Tells the platform who sent the guest. */
  handleRWG(): void {
    if (!this.rwgToken || !this.basket) return;
    this.ordering.submitBasketReferralCode(this.basket, this.rwgToken).catch((failure) => {
      this.logger.error('The referral was refused', failureRecord(failure));
      if (failure?.error?.code === UNKNOWN_REFERRAL) this.eventActions.setRWGToken(null);
    });
  }

  async initRWGTokenTracking(): Promise<void> {
    const untilDestroyed = <T>(stream: Observable<T>) => stream.pipe(takeUntilDestroyed(this.destroyRef));
    this.eventActions.setRWGToken(new URLSearchParams(this.document.location.search).get('rwg_token'));
    untilDestroyed(this.events.rwgToken).subscribe((token) => (this.rwgToken = token ?? ''));
    untilDestroyed(this.selectors.basket).subscribe((basket) => (this.basket = basket));
    await firstValueFrom(untilDestroyed(this.selectors.basket).pipe(filter(Boolean)), { defaultValue: null });
    this.handleRWG();
  }

  private watchEvents(): void {
    this.initialized = true;
    for (const operation of ANALYTICS_OPERATIONS) {
      const stream: Observable<unknown> = this.events[operation === 'checkoutConversion' ? 'checkout' : operation];
      stream.pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef)).subscribe((event) => {
        if (operation === 'checkoutClicked') this.handleRWG();
        this.tell(operation, event);
        if (operation === 'checkoutConversion') this.eventActions.setRWGToken(null);
      });
    }
  }

  /** One provider's trouble is not the others'. */
  private tell(operation: (typeof ANALYTICS_OPERATIONS)[number], event: unknown): void {
    for (const provider of this.analyticProviders) {
      try {
        provider[operation](event as never);
      } catch (failure) {
        this.logger.error(`An analytics provider failed at ${operation}`, failure);
      }
    }
  }
}
