import { HTTP_INTERCEPTORS, HttpInterceptor } from '@angular/common/http';
import { ModuleWithProviders, NgModule, Type } from '@angular/core';
import { GorvelLoyaltyProvider } from '../core/providers/loyalty-provider';
import { GorvelSSOProvider } from '../core/providers/sso-provider';
import { PunchhLoyaltyService } from './punchh-loyalty.service';

export interface PunchhModuleConfig {
  /** The identity provider, which replaces the core's default. */
  ssoProvider: Type<GorvelSSOProvider>;
  httpInterceptors?: Type<HttpInterceptor>[];
}

/** The loyalty library, which loads points and rewards from Punchh. The brand chooses the identity provider. */
@NgModule()
export class PunchhModule {
  static forRoot({ ssoProvider, httpInterceptors = [] }: PunchhModuleConfig): ModuleWithProviders<PunchhModule> {
    return {
      ngModule: PunchhModule,
      providers: [
        { provide: GorvelLoyaltyProvider, useExisting: PunchhLoyaltyService },
        ssoProvider,
        { provide: GorvelSSOProvider, useExisting: ssoProvider },
        [...httpInterceptors].reverse().map((useClass) => ({ provide: HTTP_INTERCEPTORS, useClass, multi: true })),
      ],
    };
  }
}
