import {
  NgModule,
  inject,
  provideAppInitializer,
  provideEnvironmentInitializer,
  provideZoneChangeDetection,
} from '@angular/core';
import { RouteReuseStrategy, provideRouter, withDisabledInitialNavigation, withRouterConfig } from '@angular/router';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { provideTranslateHttpLoader } from '@ngx-translate/http-loader';
import { GorvelCoreModule } from '../core/core.module';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { StoreLoaderService } from '../core/facade/store-loader.service';
import { GorvelIDPService } from '../core/identity/gorvel-idp.service';
import { AvailabilityService } from '../core/restaurant-choice/availability.service';
import { BRAND_SCREENS } from '../core/shell/brand-screens';
import { FreshStartService } from '../core/shell/fresh-start';
import { rootReducers } from '../core/state/root.reducers';
import { StateKeeper } from '../core/state/state-keeper.service';
import { storeConfig } from '../core/state/store-config';
import { PunchhModule } from '../punchh/punchh.module';
import { OUTER_INTERCEPTORS } from './api/interceptors';
import { AppRoutes } from './app.routes';
import { BrandDialogs } from './brand-screens';
import { CustomAppStateActions } from './facade/custom-app-state-actions.service';
import { CustomAvailabilityService } from './location/menu/custom-availability.service';
import { provideIonic } from './provide-ionic';
import { Environment } from './settings/environment';
import { PageReuseStrategy } from './shell/page-reuse';

/** Provides the core with the brand's settings, the routes and the state. */
@NgModule({
  imports: [
    GorvelCoreModule.forRoot({
      environment: Environment,
      pushProviders: [],
      mapProvider: () => import('../core/maps/mapbox-map.provider').then((file) => file.MapboxMapProvider),
      httpInterceptors: OUTER_INTERCEPTORS,
    }),
    // After the core, because this module replaces defaults of the core.
    PunchhModule.forRoot({ ssoProvider: GorvelIDPService }),
  ],
  providers: [
    provideZoneChangeDetection({ eventCoalescing: true }),
    provideRouter(
      AppRoutes,
      // A failed navigation resolves to `false`, because `PageChores` already logs the failure.
      withRouterConfig({ resolveNavigationPromiseOnError: true }),
      // `AppStart` opens the first page of the phone app.
      ...(Environment.isMobileApp ? [withDisabledInitialNavigation()] : []),
    ),
    provideStore(rootReducers, storeConfig),
    // Restores the stored state before the app's initializers use it.
    provideEnvironmentInitializer(() => void inject(StateKeeper)),
    provideIonic({
      mode: 'ios',
      // Without this icon, Ionic 9 shows only a dash on Android while a page is pulled down.
      refreshingIcon: 'lines',
      useSetInputAPI: true,
      animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
      hardwareBackButton: true,
      swipeBackEnabled: false,
    }),
    { provide: RouteReuseStrategy, useClass: PageReuseStrategy },
    provideTranslateService({ loader: provideTranslateHttpLoader({ prefix: 'assets/i18n/', suffix: '.json' }) }),
    provideAppInitializer(() => {
      if (Environment.isKiosk) {
        inject(FreshStartService).beginRun();
        // Resets an idle kiosk, even if the code of its first page is missing.
        inject(AvailabilityService);
      }
      return inject(StoreLoaderService).load();
    }),
    // The core uses the brand's versions of these classes.
    { provide: AppStateActions, useExisting: CustomAppStateActions },
    { provide: AvailabilityService, useExisting: CustomAvailabilityService },
    { provide: BRAND_SCREENS, useValue: BrandDialogs },
  ],
})
export class AppModule {}
