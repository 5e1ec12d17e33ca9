import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { filter, firstValueFrom } from 'rxjs';
import { AppsFlyerSdk, LinkData } from '../../core/native/appsflyer.adapter';
import { BrazeBridge } from '../../core/native/braze-bridge.adapter';
import { closeDialogs } from '../../core/shell/modal-closer';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Logger } from '../../core/util/logger.service';
import { Environment } from '../settings/environment';

/** Starts AppsFlyer in the phone app, and opens the pages of the links that it reports. */
@Injectable({ providedIn: 'root' })
export class AppsflyerService {
  private readonly sdk = inject(AppsFlyerSdk);
  private readonly messaging = inject(BrazeBridge);
  private readonly selectors = inject(AppStateSelectors);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);
  private readonly logger = new Logger('AppsflyerService');
  private hasFollowed = false;

  /** Callers needn't wait, because a link is opened whenever it arrives. */
  async initAppsFlyer(): Promise<void> {
    const { appsFlyerDevKey, brazeWebApiKey } = Environment;
    if (appsFlyerDevKey)
      await this.start(appsFlyerDevKey).catch((failure) => this.logger.warn('AppsFlyer could not be started', failure));
    // The phone's messaging code waits for this message, even if the start has failed.
    if (brazeWebApiKey) await this.messaging.send('afReady', { user: 1 }).catch(() => undefined);
  }

  appsFlyerListener(): void {
    this.sdk.links.subscribe(({ status, deepLink, error }) => {
      if (status === 'FOUND') this.follow(deepLink);
      if (status === 'ERROR') this.logger.warn('A link could not be read', error);
    });
    this.sdk.conversions.subscribe(({ callbackName, data }) => {
      const isFirstVisit = data?.af_status === 'Non-organic' && data.is_first_launch === true;
      // The link that led to the installation usually also arrives as a deep link. Open it only once.
      if (callbackName === 'onConversionDataSuccess' && isFirstVisit && !this.hasFollowed) this.follow(data);
    });
    this.sdk.attributions.subscribe(({ callbackName, data, errorMessage }) => {
      if (callbackName === 'onAppOpenAttribution') this.follow(data);
      else this.logger.warn('A campaign could not be read', errorMessage);
    });
  }

  /** "/rewards" and "rewards" open the same page. */
  getEventFromLink(value: string): void {
    void this.redirectPage(this.pageOf(value.replace(/^\//, '')));
  }

  /** Waits for the phone app's first page, which would otherwise replace `page`. */
  async redirectPage(page: string): Promise<void> {
    const opened = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    if (!this.router.navigated) await firstValueFrom(opened);
    closeDialogs();
    await this.router.navigateByUrl(page);
  }

  async sendAppsFlyerLogEvent(name: string, value: unknown): Promise<void> {
    if (!Environment.appsFlyerDevKey) return;
    await this.sdk.log(name, value).catch((failure) => this.logger.warn('An event could not be told', failure));
  }

  private async start(devKey: string): Promise<void> {
    const isTrial = !Environment.production;
    await this.sdk.readLinksOfPushMessages('ab_uri');
    this.appsFlyerListener();
    await this.sdk.start({
      devKey,
      appID: this.appId(),
      isDebug: isTrial,
      waitForATTUserAuthorization: 10,
      minTimeBetweenSessions: 6,
      registerOnDeepLink: true,
      registerConversionListener: true,
      registerOnAppOpenAttribution: true,
      useReceiptValidationSandbox: isTrial,
      useUninstallSandbox: isTrial,
    });
  }

  /** The id of this app for AppsFlyer. */
  private appId(): string {
    const { production, apiClientId = '', appsFlyerAppIds: ids = {} } = Environment;
    const trial = { ios: ids['development']?.ios, android: `com.qzworks.${apiClientId}.development` };
    const { ios, android } = production ? (ids[apiClientId] ?? ids['default'] ?? {}) : trial;
    return (this.platform.is('ios') ? ios : android) ?? '';
  }

  private follow(link?: LinkData): void {
    if (!link?.deep_link_value) return;
    this.hasFollowed = true;
    this.getEventFromLink(link.deep_link_value);
  }

  private pageOf(name: string): string {
    switch (name) {
      case 'signup':
        return this.selectors.now().authentication ? '/' : '/account/signup';
      case 'order':
        return '/order/my-bag';
      case 'recent':
        return '/order/recent';
      default:
        return `/${name}`;
    }
  }
}
