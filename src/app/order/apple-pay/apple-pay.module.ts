/*
 * Passes the card networks, the label of the total and the merchant capabilities to
 * `ApplePayService` through injection tokens.
 */
import { ModuleWithProviders, NgModule } from '@angular/core';
import { ApplePayService } from './apple-pay.service';
import { MerchantCapabilities, SupportedNetworks, TotalPaymentLabel } from './apple-pay.tokens';

/** Provides Apple Pay with the settings of the importing module. */
@NgModule({})
export class ApplePayModule {
  /**
   * The class itself has no providers, so importing it without this call supplies neither the
   * service nor its settings.
   */
  static forRoot(
    supportedNetworks: string[],
    totalLabel = '',
    merchantCapabilities: string[] = [],
  ): ModuleWithProviders<ApplePayModule> {
    return {
      ngModule: ApplePayModule,
      providers: [
        ApplePayService,
        { provide: SupportedNetworks, useValue: supportedNetworks },
        { provide: TotalPaymentLabel, useValue: totalLabel },
        { provide: MerchantCapabilities, useValue: merchantCapabilities },
      ],
    };
  }
}
