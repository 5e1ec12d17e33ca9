import {
  Component,
  Type,
  ViewContainerRef,
  effect,
  inputBinding,
  outputBinding,
  twoWayBinding,
  untracked,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { PdpLayout } from '../../../core/product/pdp';
import type { ProductDetailBase } from '../../../core/product/product-detail.base';
import { ProductFormService } from '../../../core/product/product-form.service';
import { ProductPageBase } from '../../../core/product/product-page.base';
import { Environment } from '../../settings/environment';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { PullDownComponent } from '../../shared/pull-down.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomImageLeftPdpComponent } from './custom-image-left-pdp.component';
import { CustomImageRightPdpComponent } from './custom-image-right-pdp.component';
import { CustomImageTopPdpComponent } from './custom-image-top-pdp.component';
import { CustomPdpModalComponent } from './custom-pdp-modal.component';
import { CustomProductFormService } from './custom-product-form.service';

const LAYOUTS: Record<PdpLayout, Type<ProductDetailBase>> = {
  [PdpLayout.MODAL]: CustomPdpModalComponent,
  [PdpLayout.PRODUCT_IMAGE_LEFT]: CustomImageLeftPdpComponent,
  [PdpLayout.PRODUCT_IMAGE_RIGHT]: CustomImageRightPdpComponent,
  [PdpLayout.PRODUCT_IMAGE_TOP]: CustomImageTopPdpComponent,
};

/** The product page, in the layout that the product's metadata names. */
@Component({
  selector: 'app-custom-location-product',
  templateUrl: './custom-location-product.component.html',
  styleUrl: './custom-location-product.component.css',
  imports: [CustomFooterComponent, FailedLoadComponent, IonContent, PullDownComponent, RouterLink],
  // The brand's forms emit their changes, which the heart needs.
  providers: [{ provide: ProductFormService, useExisting: CustomProductFormService }],
})
export class CustomLocationProductComponent extends ProductPageBase {
  protected readonly environment = Environment;
  /** Exists as soon as there is a form to show. */
  private readonly outlet = viewChild('layout', { read: ViewContainerRef });
  /** All layouts have the same inputs and outputs. */
  private readonly bindings = [
    inputBinding('selectedLocation', this.selectedLocation),
    inputBinding('selectedMenu', this.selectedMenu),
    inputBinding('selectedCategory', this.selectedCategory),
    inputBinding('categoryProduct', this.categoryProduct),
    inputBinding('cost', this.cost),
    inputBinding('baseCalories', this.baseCalories),
    inputBinding('maxCalories', this.maxCalories),
    twoWayBinding('basketProduct', this.basketProduct),
    inputBinding('productForm', this.productForm),
    inputBinding('formType', this.pdpFormType),
    inputBinding('stamp', () => this.stamp),
    inputBinding('modalView', this.modalView),
    outputBinding('scrollToPoint', (id: string) => this.handleScroll(id)),
  ];

  constructor() {
    super();
    effect(() => {
      const layout = LAYOUTS[this.modalView() ? PdpLayout.MODAL : this.pdpLayout()];
      const outlet = this.outlet();
      untracked(() => {
        outlet?.clear();
        outlet?.createComponent(layout, { bindings: this.bindings });
      });
    });
  }
}
