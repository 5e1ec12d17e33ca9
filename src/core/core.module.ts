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
import { WithCredentialsInterceptor } from './api/with-credentials.interceptor';
import { GorvelCoreConfig } from './core-config';
import { OloIDPService } from './identity/olo-idp.service';
import { AppLifecycle } from './native/app-lifecycle.adapter';
import { GorvelLoyaltyProvider } from './providers/loyalty-provider';
import { GorvelMapProvider } from './providers/map-provider';
import { NullLoyaltyProvider } from './providers/null-loyalty-provider.service';
import { NullPushProvider } from './providers/null-push-provider.service';
import { GorvelPushProviders } from './providers/push-provider';
import { GorvelSSOProvider } from './providers/sso-provider';
import { CoreEnvironment } from './settings/core-environment';
import { Clock } from './util/clock.service';
import { FirstPage } from './util/first-page.service';

/** From the outermost to the one that sends. */
const INTERCEPTORS: Type<HttpInterceptor>[] = [
  ApiHeadersInterceptor,
  PerimeterXInterceptor,
  PlatformHeaderInterceptor,
  ApiCdnInterceptor,
  WithCredentialsInterceptor,
  CloudflareChallengeInterceptor,
  CloudflareManagedChallengeInterceptor,
  NativeHttpInterceptor,
];

const googleMaps = () => import('./maps/google-map.provider').then((file) => file.GoogleMapProvider);

/** The white-label core. The brand takes it in once, with its settings and its choice of providers. */
@NgModule()
export class GorvelCoreModule {
  constructor() {
    // Both watch; nobody else asks for them. The focus can wait until there is a page.
    inject(CfNotify);
    inject(Clock).start(inject(AppLifecycle).resume);
    const injector = inject(Injector);
    inject(FirstPage)
      .isThere.then(() => import('./shell/focus.service'))
      .then((file) => injector.get(file.FocusService))
      .catch(() => undefined);
    if (!CoreEnvironment.isMobileApp || !inject(GorvelPushProviders).length) return;
    import('./shell/push-notification.service')
      .then((file) => injector.get(file.PushNotificationService))
      .catch(() => undefined);
  }

  /** Runs while the root module is defined, so the settings are there before the first core class is made. */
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

/** Gives one single instance under the token and under the class's own name. */
function bind(token: unknown, provider: Type<unknown>): Provider[] {
  return [provider, { provide: token, useExisting: provider }];
}
