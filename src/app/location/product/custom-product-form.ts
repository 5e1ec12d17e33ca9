/*
 * Passes each change of the options on to a subject from outside, so that code without access to
 * the form can react to it.
 */
import { Subject } from 'rxjs';
import { ProductForm, ProductFormServices } from '../../../core/product/product-form';
import { ProductFormValue } from '../../../core/product/product-form-groups';

/** Reports changes of the options. */
export class CustomProductForm extends ProductForm {
  constructor(
    services: ProductFormServices,
    private readonly changes: Subject<ProductFormValue | null>,
  ) {
    super(services);
  }

  protected override changed(): void {
    this.changes.next(this.productFormGroup.value);
  }
}
