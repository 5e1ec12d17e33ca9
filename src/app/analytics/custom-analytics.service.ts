import { Injectable, Injector, inject, runInInjectionContext } from '@angular/core';
import { Router } from '@angular/router';
import type { BuiltEvent, Params } from '../../core/analytics/analytics-event-builder';
import { AnalyticsProviderBase } from '../../core/analytics/analytics-provider.base';
import { FederationProvider } from '../../core/models/federation-provider';
import { User } from '../../core/models/user.model';
import { FreshStartService } from '../../core/shell/fresh-start';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../core/state/event.models';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { withoutSecrets } from '../../core/util/secrets';
import { Environment } from '../settings/environment';
import type { AddPaymentInfoEvent } from './add-payment-info-event.model';
import type { CustomGa4EventBuilder } from './custom-ga4-event.builder';

export type FavoriteType = 'order' | 'location' | 'item';

/**
 * The brand's analytics. Sends events in the brand's format: from the phone app to Firebase, from the web to the tag
 * manager. Loads that code later, because many pages import this service.
 */
@Injectable({ providedIn: 'root' })
export class CustomAnalyticsService extends AnalyticsProviderBase {
  provider?: AnalyticsProviderBase;
  override eventBuilder?: CustomGa4EventBuilder;

  private readonly events = inject(EventStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly flags = inject(LocalAppStateSelectors).now;
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);

  /** Returns `false` on the web if there is no container to report to. */
  async initProvider(): Promise<boolean> {
    const isPhone = !!Environment.isMobileApp;
    if (!isPhone && !Environment.tagManagerIds?.length) return false;
    const [{ CustomGa4EventBuilder }, provider] = await Promise.all([
      import('./custom-ga4-event.builder'),
      isPhone ? this.loadFirebase() : this.loadTagManager(),
    ]);
    this.eventBuilder ??= runInInjectionContext(
      this.injector,
      () => new CustomGa4EventBuilder(isPhone ? 'firebase' : 'gtm'),
    );
    this.provider = provider;
    return provider.initProvider({ force: true, builder: this.eventBuilder });
  }

  override hasInitialized(): boolean {
    return !!this.provider?.hasInitialized();
  }

  async logEvent(event?: BuiltEvent): Promise<void> {
    await this.provider?.logEvent(event);
  }

  /** Call this just before the purchase is reported. */
  addPaymentInfo(event: AddPaymentInfoEvent): void {
    const params = this.eventBuilder?.helper.paymentInfo(event);
    if (params) this.send('add_payment_info', params);
  }

  signUpFailed(failure: unknown, step_name: string): void {
    this.send('signup_error', { error_message: textOf(failure), step_name });
  }

  loginFailed(failure: unknown): void {
    this.send('login_error', { error_message: textOf(failure) });
  }

  /** Reports a sign-up with another service. The member still has to complete the profile. */
  signUpSocialAccounts(): void {
    const { federatedProvider } = this.flags();
    const method = federatedProvider === FederationProvider.SignInWithApple ? 'Apple' : federatedProvider;
    const user = this.state().authentication as (User & { user_id?: string }) | null | undefined;
    this.send('sign_up', { method, loyalty_state: String(!!(user?.userguid || user?.user_id)) });
  }

  favoriteEvent(event: 'favorite_add' | 'favorite_remove', name: string, type: FavoriteType, page?: string): void {
    this.send(event, { favorite_name: name, favorite_type: type, favorite_location: this.getPage(type, page) });
  }

  /** Returns where a favourite was added or removed. For an item, this depends on the URL. */
  getPage(type: FavoriteType, page?: string): string | undefined {
    if (type !== 'item') return page;
    return this.router.url.startsWith('/order') ? 'basket screen' : 'menu screen';
  }

  /** Sends the event through the state, like a page's reports. */
  private send(event: string, params: Params): void {
    this.events.genericEvent(new GenericTrackingEvent({ event, params }));
  }

  private async loadTagManager(): Promise<AnalyticsProviderBase> {
    const file = await import('../../core/analytics/gorvel-gtm.service');
    const service = this.injector.get(file.GorvelGtmService);
    // A kiosk serves many guests without a reload, so delete the events of each guest.
    this.injector.get(FreshStartService).begun.subscribe(() => service.forgetEvents());
    return service;
  }

  private async loadFirebase(): Promise<AnalyticsProviderBase> {
    const file = await import('../../core/analytics/gorvel-firebase-analytics.service');
    return this.injector.get(file.GorvelFirebaseAnalyticsService);
  }
}

function textOf(failure: unknown): string {
  const clean = withoutSecrets(failure instanceof Error ? failure.message : failure);
  return typeof clean === 'string' ? clean : JSON.stringify(clean);
}
