import { importProvidersFrom } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { Capacitor } from '@capacitor/core';
import { AppComponent } from './app/app.component';
import { AppModule } from './app/app.module';
import { Environment } from './app/settings/environment';
import { replaceForbiddenStorages } from './core/util/browser-storage';
import { installNumberHelpers } from './core/util/number';
import './first-pages';

replaceForbiddenStorages();
installNumberHelpers();
// In an app built by scripts/build.mjs, fetch-app.ts has already done this. "npm start" and "ng build" don't run that file.
if (!('loadFile' in globalThis)) void import('./app/shell/taps').then(({ watchTaps }) => watchTaps());

const { appsFlyerBannerKey, isKiosk } = Environment;
// The built kiosk already has this class (see scripts/build.mjs), but not with "npm start".
document.documentElement.classList.toggle('kiosk', !!isKiosk);
if (appsFlyerBannerKey && !isKiosk && !Capacitor.isNativePlatform()) {
  import('./app/analytics/appsflyer-web-banner')
    .then(({ AppsFlyerWebBanner }) => AppsFlyerWebBanner.show(appsFlyerBannerKey))
    .catch(() => undefined);
}

bootstrapApplication(AppComponent, { providers: [importProvidersFrom(AppModule)] }).catch((error) =>
  console.error(error),
);
