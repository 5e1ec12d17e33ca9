import { inject, Injectable } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { ProductService } from '../shell/product.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductForm, ProductFormServices } from './product-form';

@Injectable({ providedIn: 'root' })
export class ProductFormService {
  protected readonly services: ProductFormServices = {
    actions: inject(AppStateActions),
    events: inject(EventStateActions),
    products: inject(ProductService),
    text: texts('Common.Labels'),
  };

  /** Returns an empty form. Call its `productForm` to build it. */
  instance(): ProductForm {
    return new ProductForm(this.services);
  }

  /** Returns a complete form. Without `register`, it applies no rules to changes. */
  productForm(...facts: Parameters<ProductForm['productForm']>): ProductForm {
    const form = this.instance();
    form.productForm(...facts);
    return form;
  }
}
