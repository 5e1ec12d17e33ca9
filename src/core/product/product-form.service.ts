import { inject, Injectable } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { ProductService } from '../shell/product.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductForm, ProductFormServices } from './product-form';

/** Makes option forms. */
@Injectable({ providedIn: 'root' })
export class ProductFormService {
  protected readonly services: ProductFormServices = {
    actions: inject(AppStateActions),
    events: inject(EventStateActions),
    products: inject(ProductService),
    text: texts('Common.Labels'),
  };

  /** An empty form, to be built by its `productForm`. */
  instance(): ProductForm {
    return new ProductForm(this.services);
  }

  /** A form that is ready; without `register` it is good for a look and an add, not for changes. */
  productForm(...facts: Parameters<ProductForm['productForm']>): ProductForm {
    const form = this.instance();
    form.productForm(...facts);
    return form;
  }
}
