import { HTTP_INTERCEPTORS, HttpInterceptor } from '@angular/common/http';
import { ModuleWithProviders, NgModule, Type } from '@angular/core';
import { GorvelLoyaltyProvider } from '../core/providers/loyalty-provider';
import { GorvelSSOProvider } from '../core/providers/sso-provider';
import { PunchhLoyaltyService } from './punchh-loyalty.service';

export interface PunchhModuleConfig {
  /** Where members come from. Only a build that names the loyalty program's own identity provider loads it. */
  ssoProvider: Type<GorvelSSOProvider>;
  httpInterceptors?: Type<HttpInterceptor>[];
}

/** The loyalty library: with it the members' points and rewards come from Punchh. The brand says who knows the members. */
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
