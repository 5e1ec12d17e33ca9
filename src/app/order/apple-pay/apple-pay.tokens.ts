import { InjectionToken } from '@angular/core';

/** Card networks that the sheet offers. */
export const SupportedNetworks = new InjectionToken<string[]>('SupportedNetworks');

/** The recipient of the payment, shown beside the total. */
export const TotalPaymentLabel = new InjectionToken<string>('TotalPaymentLabel');

/** Only for the phone's sheet. */
export const MerchantCapabilities = new InjectionToken<string[]>('MerchantCapabilities');

export const LATEST_APPLE_PAY_WEB_API_VERSION = 10;
