import { HttpInterceptor } from '@angular/common/http';
import { Type } from '@angular/core';
import { LoyaltyProvider } from './providers/loyalty-provider';
import { GorvelMapProvider } from './providers/map-provider';
import { PushProvider } from './providers/push-provider';
import { GorvelSSOProvider } from './providers/sso-provider';
import { Settings } from './settings/settings';

/** The brand's configuration of the core. */
export interface GorvelCoreConfig {
  environment: Settings;
  ssoProvider?: Type<GorvelSSOProvider>;
  loyaltyProvider?: Type<LoyaltyProvider>;
  pushProviders?: Type<PushProvider> | Type<PushProvider>[];
  /** Called when the first map is shown. */
  mapProvider?: () => Promise<Type<GorvelMapProvider>>;
  /** Run before the core's interceptors, the last one first. */
  httpInterceptors?: Type<HttpInterceptor>[];
  /** The log levels, if the settings contain none. */
  loggerLevels?: string[];
}
