/*
 * Starts Firebase Analytics and sends it the app's events together with the member's id.
 * initProvider() picks the event builder, has init() enable Firebase, and then subscribes to the
 * member's id, so a change of member reaches Firebase without an event. logEvent() sends a built
 * event after removing its empty values. `initialized` is set here after init() has succeeded, so
 * a failed start leaves it unchanged and can be repeated.
 */
import { DestroyRef, Injectable, Injector, inject, runInInjectionContext } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { FirebaseAnalytics } from '../native/firebase-analytics.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import type { AnalyticsEventBuilder, BuiltEvent, NamedEvent } from './analytics-event-builder';
import { AnalyticsProviderBase, ProviderStart } from './analytics-provider.base';
import { isAccountEvent, reportedMember, reportedMembers } from './reported-member';
import { stripNullValues } from './strip-null-values';

/** Sends events to Firebase Analytics: in the phone app by its plug-in, in a browser by its script. */
@Injectable({ providedIn: 'root' })
export class GorvelFirebaseAnalyticsService extends AnalyticsProviderBase {
  private readonly selectors = inject(AppStateSelectors);
  private readonly firebase = inject(FirebaseAnalytics);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly logger = new Logger('GorvelFirebaseAnalyticsService');

  async initProvider({ force, builder }: ProviderStart = {}): Promise<boolean> {
    const { enableFirebaseAnalytics, isMobileApp, firebaseInitOptions } = CoreEnvironment;
    // `force` skips the settings. Otherwise the feature must be enabled, and a browser also needs
    // the init options, which init() passes to Firebase there.
    const isWanted = force || (enableFirebaseAnalytics && (isMobileApp || firebaseInitOptions));
    if (this.initialized || !isWanted) return this.initialized;
    await this.platform.ready();
    this.eventBuilder = builder ?? (await this.defaultBuilder());
    // Another call may have finished while this one was waiting, so the flag is checked again.
    // Without this, two subscriptions would report each member twice.
    if (!(await this.init()) || this.initialized) return this.initialized;
    this.initialized = true;
    const members = reportedMembers(this.selectors).pipe(takeUntilDestroyed(this.destroyRef));
    members.subscribe((member) => this.reportUser(member));
    return true;
  }

  /** Returns whether events can be sent. */
  async init(): Promise<boolean> {
    const { isMobileApp, firebaseInitOptions, production } = CoreEnvironment;
    try {
      if (!isMobileApp && firebaseInitOptions) await this.firebase.initialize(firebaseInitOptions);
      await this.firebase.enable();
      return true;
    } catch (failure) {
      const text = '(this message will not be shown in production) failed to enable() Firebase Analytics: ';
      if (!production) this.logger.error(text, failure);
      return false;
    }
  }

  async logEvent(event?: BuiltEvent): Promise<void> {
    if (!event) return;
    const { name = '', params } = event as NamedEvent;
    // The id is read from the current state and handed over before the event, so a sign-in event
    // doesn't depend on the subscription having run already.
    if (isAccountEvent(name)) this.reportUser(reportedMember(this.selectors.now().authentication));
    await this.firebase.log(name, stripNullValues(params));
  }

  /**
   * Not awaited, and a failure is dropped, so a refused id neither delays an event nor becomes an
   * unhandled rejection.
   */
  private reportUser(member: string | null): void {
    this.firebase.setUser(member).catch(() => undefined);
  }

  private async defaultBuilder(): Promise<AnalyticsEventBuilder> {
    if (CoreEnvironment.gaEventBuilder?.includes('4v2')) {
      const { GA4v2EventBuilder } = await import('./ga4v2-event.builder');
      // The injection context is gone after an `await`, so it is restored here for a builder that
      // calls inject().
      return runInInjectionContext(this.injector, () => new GA4v2EventBuilder('firebase'));
    }
    const { GA4EventBuilder } = await import('./ga4-event.builder');
    return new GA4EventBuilder();
  }
}
