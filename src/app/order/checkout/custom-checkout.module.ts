import { NgModule } from '@angular/core';
import { ApplePayServiceDIToken } from '../../../core/checkout/apple-pay';
import { Environment } from '../../settings/environment';
import { childRoutes } from '../../shared/child-routes';
import { ApplePayModule } from '../apple-pay/apple-pay.module';
import { ApplePayService } from '../apple-pay/apple-pay.service';
import { CustomCheckoutComponent } from './custom-checkout.component';

/** The checkout page, with Apple Pay. */
@NgModule({
  imports: [ApplePayModule.forRoot(['visa', 'masterCard', 'amex', 'discover'], Environment.vendorName)],
  providers: [
    childRoutes([{ path: '', pathMatch: 'full', component: CustomCheckoutComponent }]),
    { provide: ApplePayServiceDIToken, useExisting: ApplePayService },
  ],
})
export class CustomCheckoutModule {}
