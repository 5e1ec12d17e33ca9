import { HTTP_INTERCEPTORS, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { GorvelCoreConfig } from './core-config';
import { GorvelCoreModule } from './core.module';
import { OloIDPService } from './identity/olo-idp.service';
import { GorvelLoyaltyProvider } from './providers/loyalty-provider';
import { NullPushProvider } from './providers/null-push-provider.service';
import { GorvelPushProviders } from './providers/push-provider';
import { GorvelSSOProvider } from './providers/sso-provider';
import { CoreEnvironment } from './settings/core-environment';
import { rootReducers } from './state/root.reducers';

class Outside implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler) {
    return next.handle(request);
  }
}

@Injectable()
class First extends Outside {}

@Injectable()
class Second extends Outside {}

function take(config: Partial<GorvelCoreConfig>) {
  const { ngModule, providers } = GorvelCoreModule.forRoot({ environment: { vendorName: "Mapley's" }, ...config });
  TestBed.configureTestingModule({
    imports: [ngModule],
    providers: [provideStore(rootReducers), provideTranslateService(), providers ?? []],
  });
}

test('a brand without a configuration gets the defaults', async () => {
  take({});
  expect(CoreEnvironment).toEqual({ vendorName: "Mapley's", loggerLevels: ['error', 'fatal'] });
  expect(TestBed.inject(GorvelSSOProvider)).toBe(TestBed.inject(OloIDPService));
  expect(TestBed.inject(GorvelPushProviders)).toEqual([NullPushProvider]);
  const loyalty = TestBed.inject(GorvelLoyaltyProvider);
  expect(await loyalty.getLoyaltyProfile()).toBeNull();
  expect(loyalty.checkProfileInstance({})).toBe(false);
});

test('levels in the settings have priority, and an empty list of push providers stays empty', () => {
  take({ environment: { loggerLevels: ['all'] }, loggerLevels: ['warn'], pushProviders: [] });
  expect(CoreEnvironment.loggerLevels).toEqual(['all']);
  expect(TestBed.inject(GorvelPushProviders)).toEqual([]);
});

test('the brand’s interceptors run before those of the core, the last one first', () => {
  take({ httpInterceptors: [First, Second] });
  const names = TestBed.inject(HTTP_INTERCEPTORS).map((interceptor) => interceptor.constructor.name.replace(/^_/, ''));
  expect(names).toEqual([
    'Second',
    'First',
    'ApiHeadersInterceptor',
    'PerimeterXInterceptor',
    'PlatformHeaderInterceptor',
    'ApiCdnInterceptor',
    'WithCredentialsInterceptor',
    'PlatformTimeInterceptor',
    'CloudflareChallengeInterceptor',
    'CloudflareManagedChallengeInterceptor',
    'NativeHttpInterceptor',
  ]);
});
