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
import { AvailabilityService } from '../core/product/availability.service';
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

/** What the root component needs to run: the core with the brand's choices, the routes, the store. */
@NgModule({
  imports: [
    GorvelCoreModule.forRoot({
      environment: Environment,
      pushProviders: [],
      mapProvider: () => import('../core/maps/mapbox-map.provider').then((file) => file.MapboxMapProvider),
      httpInterceptors: OUTER_INTERCEPTORS,
    }),
    // After the core, whose defaults it replaces.
    PunchhModule.forRoot({ ssoProvider: GorvelIDPService }),
  ],
  providers: [
    provideZoneChangeDetection({ eventCoalescing: true }),
    provideRouter(
      AppRoutes,
      // `PageChores` tells of a page that can't be opened; whoever leads there would tell of it a second time, as its own failure.
      withRouterConfig({ resolveNavigationPromiseOnError: true }),
      // The phone app chooses its first page itself: it must not open the address that the web view happens to have.
      ...(Environment.isMobileApp ? [withDisabledInitialNavigation()] : []),
    ),
    provideStore(rootReducers, storeConfig),
    // Before anybody reads the state.
    provideEnvironmentInitializer(() => void inject(StateKeeper)),
    provideIonic({
      mode: 'ios',
      // Without it, Android shows a mere dash until a page that is pulled down reloads.
      refreshingIcon: 'lines',
      useSetInputAPI: true,
      animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
      hardwareBackButton: true,
      swipeBackEnabled: false,
    }),
    { provide: RouteReuseStrategy, useClass: PageReuseStrategy },
    provideTranslateService({ loader: provideTranslateHttpLoader({ prefix: 'assets/i18n/', suffix: '.json' }) }),
    provideAppInitializer(() => {
      if (Environment.isKiosk) inject(FreshStartService).beginRun();
      return inject(StoreLoaderService).load();
    }),
    // The brand's own form of core classes, under the name by which the core asks for them.
    { provide: AppStateActions, useExisting: CustomAppStateActions },
    { provide: AvailabilityService, useExisting: CustomAvailabilityService },
    { provide: BRAND_SCREENS, useValue: BrandDialogs },
  ],
})
export class AppModule {}
