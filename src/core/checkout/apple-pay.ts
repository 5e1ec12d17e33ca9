import { InjectionToken } from '@angular/core';

/** The checkout screens bind their Apple Pay service to it. */
export const ApplePayServiceDIToken = new InjectionToken('ApplePayServiceDIToken');
