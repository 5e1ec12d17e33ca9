import { HTTP_INTERCEPTORS, HttpInterceptor, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { Injector, ModuleWithProviders, NgModule, Provider, Type, inject } from '@angular/core';
import { ApiCdnInterceptor } from './api/api-cdn.interceptor';
import { ApiHeadersInterceptor } from './api/api-headers.interceptor';
import { CfNotify } from './api/cf-notify.service';
import { CloudflareChallengeInterceptor } from './api/cloudflare-challenge.interceptor';
import { CloudflareManagedChallengeInterceptor } from './api/cloudflare-managed-challenge.interceptor';
import { NativeHttpInterceptor } from './api/native-http.interceptor';
import { PerimeterXInterceptor } from './api/perimeter-x.interceptor';
import { PlatformHeaderInterceptor } from './api/platform-header.interceptor';
import { PlatformTimeInterceptor } from './api/platform-time.interceptor';
import { WithCredentialsInterceptor } from './api/with-credentials.interceptor';
import { GorvelCoreConfig } from './core-config';
import { OloIDPService } from './identity/olo-idp.service';
import { AppLifecycle } from './native/app-lifecycle.adapter';
import { LastingCode } from './native/lasting-code.service';
import { GorvelLoyaltyProvider } from './providers/loyalty-provider';
import { GorvelMapProvider } from './providers/map-provider';
import { NullLoyaltyProvider } from './providers/null-loyalty-provider.service';
import { NullPushProvider } from './providers/null-push-provider.service';
import { GorvelPushProviders } from './providers/push-provider';
import { GorvelSSOProvider } from './providers/sso-provider';
import { CoreEnvironment } from './settings/core-environment';
import { Clock } from './util/clock.service';
import { FirstPage } from './util/first-page.service';

/** In the order in which they handle a request, after the brand's interceptors. */
const INTERCEPTORS: Type<HttpInterceptor>[] = [
  ApiHeadersInterceptor,
  PerimeterXInterceptor,
  PlatformHeaderInterceptor,
  ApiCdnInterceptor,
  WithCredentialsInterceptor,
  PlatformTimeInterceptor,
  CloudflareChallengeInterceptor,
  CloudflareManagedChallengeInterceptor,
  NativeHttpInterceptor,
];

const googleMaps = () => import('./maps/google-map.provider').then((file) => file.GoogleMapProvider);

/** The white-label core. The brand imports it once, with its settings and its choice of providers. */
@NgModule()
export class GorvelCoreModule {
  constructor() {
    // These services must run, even if no other code injects them. The focus service can wait for the first page.
    inject(CfNotify);
    inject(Clock).start(inject(AppLifecycle).resume);
    const [injector, code] = [inject(Injector), inject(LastingCode)];
    inject(FirstPage)
      .isThere.then(() => code.fetch(() => import('./shell/focus.service')))
      .then((file) => injector.get(file.FocusService))
      .catch(() => undefined);
    if (!CoreEnvironment.isMobileApp || !inject(GorvelPushProviders).length) return;
    code
      .fetch(() => import('./shell/push-notification.service'))
      .then((file) => injector.get(file.PushNotificationService))
      .catch(() => undefined);
  }

  /** Runs while the root module is defined, so that the settings exist before the core's first class is created. */
  static forRoot(config: GorvelCoreConfig): ModuleWithProviders<GorvelCoreModule> {
    Object.assign(CoreEnvironment, config.environment);
    CoreEnvironment.loggerLevels ??= config.loggerLevels ?? ['error', 'fatal'];

    const pushProviders = [config.pushProviders ?? NullPushProvider].flat();
    const interceptors = [...(config.httpInterceptors ?? [])].reverse().concat(INTERCEPTORS);
    return {
      ngModule: GorvelCoreModule,
      providers: [
        provideHttpClient(withInterceptorsFromDi()),
        interceptors.map((useClass) => ({ provide: HTTP_INTERCEPTORS, useClass, multi: true })),
        bind(GorvelSSOProvider, config.ssoProvider ?? OloIDPService),
        bind(GorvelLoyaltyProvider, config.loyaltyProvider ?? NullLoyaltyProvider),
        { provide: GorvelMapProvider, useValue: config.mapProvider ?? googleMaps },
        { provide: GorvelPushProviders, useValue: pushProviders },
        pushProviders,
      ],
    };
  }
}

/** Provides one instance for both the token and the class. */
function bind(token: unknown, provider: Type<unknown>): Provider[] {
  return [provider, { provide: token, useExisting: provider }];
}
