import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { PdpLayout } from '../../../core/product/pdp';
import { ProductFormService } from '../../../core/product/product-form.service';
import { ProductPageBase } from '../../../core/product/product-page.base';
import { Environment } from '../../settings/environment';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomImageLeftPdpComponent } from './custom-image-left-pdp.component';
import { CustomImageRightPdpComponent } from './custom-image-right-pdp.component';
import { CustomImageTopPdpComponent } from './custom-image-top-pdp.component';
import { CustomPdpModalComponent } from './custom-pdp-modal.component';
import { CustomProductFormService } from './custom-product-form.service';

/** The product page, in the layout that the product asks for. */
@Component({
  selector: 'app-custom-location-product',
  templateUrl: './custom-location-product.component.html',
  styleUrl: './custom-location-product.component.css',
  imports: [
    CustomFooterComponent,
    CustomImageLeftPdpComponent,
    CustomImageRightPdpComponent,
    CustomImageTopPdpComponent,
    CustomPdpModalComponent,
    IonContent,
    RouterLink,
  ],
  // Here the forms tell of their changes, which the heart follows.
  providers: [{ provide: ProductFormService, useExisting: CustomProductFormService }],
})
export class CustomLocationProductComponent extends ProductPageBase {
  protected readonly environment = Environment;
  protected readonly layouts = PdpLayout;
}
