import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { ProductFormValue } from '../../../core/product/product-form-groups';
import { ProductFormService } from '../../../core/product/product-form.service';
import { CustomProductForm } from './custom-product-form';

/**
 * Creates the brand's option forms, which report all changes here. Pages with an option form provide it as
 * `ProductFormService`. Quick adds don't need it.
 */
@Injectable({ providedIn: 'root' })
export class CustomProductFormService extends ProductFormService {
  private readonly changeSubject$ = new BehaviorSubject<ProductFormValue | null>(null);
  /** Emits when an option has changed, but before the form's value is complete. */
  readonly change$ = this.changeSubject$.asObservable();

  override instance(): CustomProductForm {
    return new CustomProductForm(this.services, this.changeSubject$);
  }
}
