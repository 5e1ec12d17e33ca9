import { HttpInterceptor } from '@angular/common/http';
import { Type } from '@angular/core';
import { LoyaltyProvider } from './providers/loyalty-provider';
import { GorvelMapProvider } from './providers/map-provider';
import { PushProvider } from './providers/push-provider';
import { GorvelSSOProvider } from './providers/sso-provider';
import { Settings } from './settings/settings';

/** What a brand chooses when it takes the core in. */
export interface GorvelCoreConfig {
  environment: Settings;
  ssoProvider?: Type<GorvelSSOProvider>;
  loyaltyProvider?: Type<LoyaltyProvider>;
  pushProviders?: Type<PushProvider> | Type<PushProvider>[];
  /** Asked for when a map is first shown. */
  mapProvider?: () => Promise<Type<GorvelMapProvider>>;
  /** Stand outside the core's interceptors, the last one outermost. */
  httpInterceptors?: Type<HttpInterceptor>[];
  /** Used when the settings name no levels. */
  loggerLevels?: string[];
}
