import { NgModule, inject, provideAppInitializer, provideZoneChangeDetection } from '@angular/core';
import { BrowserModule } from '@angular/platform-browser';
import { RouteReuseStrategy, RouterModule } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { StoreModule } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { provideTranslateHttpLoader } from '@ngx-translate/http-loader';
import { GorvelIDPService } from '../core/account/gorvel-idp.service';
import { GorvelCoreModule } from '../core/core.module';
import { MapboxMapProvider } from '../core/locations/mapbox-map.provider';
import { FinderService } from '../core/locations/finder.service';
import { AvailabilityService } from '../core/menu/availability.service';
import { AppStateActions } from '../core/state/app-state-actions.service';
import { rootReducers } from '../core/state/root.reducers';
import { storeConfig } from '../core/state/store-config';
import { StoreLoaderService } from '../core/state/store-loader.service';
import { PunchhLoyaltyService } from '../punchh/punchh-loyalty.service';
import { OUTER_INTERCEPTORS } from './api/interceptors';
import { AppComponent } from './app.component';
import { AppRoutes } from './app.routes';
import { CustomFinderService } from './location/custom-finder.service';
import { CustomAvailabilityService } from './location/menu/custom-availability.service';
import { provideIonic } from './provide-ionic';
import { Environment } from './settings/environment';
import { CustomNavbarModule } from './shell/custom-navbar.module';
import { FreshPagesDirective, PageReuseStrategy } from './shell/page-reuse';
import { TabBarComponent } from './shell/tab-bar.component';
import { CustomAppStateActions } from './state/custom-app-state-actions.service';

@NgModule({
  declarations: [AppComponent],
  imports: [
    BrowserModule,
    GorvelCoreModule.forRoot({
      environment: Environment,
      ssoProvider: GorvelIDPService,
      loyaltyProvider: PunchhLoyaltyService,
      pushProviders: [],
      mapProvider: MapboxMapProvider,
      httpInterceptors: OUTER_INTERCEPTORS,
    }),
    CustomNavbarModule,
    // The phone app chooses its first page itself: it must not open the address that the web view happens to have.
    RouterModule.forRoot(AppRoutes, {
      initialNavigation: Environment.isMobileApp ? 'disabled' : 'enabledNonBlocking',
    }),
    StoreModule.forRoot(rootReducers, storeConfig),
    IonApp,
    IonRouterOutlet,
    FreshPagesDirective,
    TabBarComponent,
  ],
  providers: [
    provideZoneChangeDetection({ eventCoalescing: true }),
    provideIonic({
      mode: 'ios',
      useSetInputAPI: true,
      animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
      hardwareBackButton: true,
      swipeBackEnabled: false,
    }),
    { provide: RouteReuseStrategy, useClass: PageReuseStrategy },
    provideTranslateService({ loader: provideTranslateHttpLoader({ prefix: 'assets/i18n/', suffix: '.json' }) }),
    provideAppInitializer(() => inject(StoreLoaderService).load()),
    // The brand's own form of core classes, under the name by which the core asks for them.
    { provide: AppStateActions, useExisting: CustomAppStateActions },
    { provide: AvailabilityService, useExisting: CustomAvailabilityService },
    { provide: FinderService, useExisting: CustomFinderService },
  ],
  bootstrap: [AppComponent],
})
export class AppModule {}
