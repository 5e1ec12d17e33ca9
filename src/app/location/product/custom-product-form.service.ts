import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { ProductFormValue } from '../../../core/product/product-form-groups';
import { ProductFormService } from '../../../core/product/product-form.service';
import { CustomProductForm } from './custom-product-form';

/**
 * Creates the brand's option forms, which report their changes here. Pages with an option form provide it as
 * `ProductFormService`. Cards that add a product directly don't need this.
 */
@Injectable({ providedIn: 'root' })
export class CustomProductFormService extends ProductFormService {
  private readonly changeSubject$ = new BehaviorSubject<ProductFormValue | null>(null);
  /** Emits on subscription, and when an option has changed. The form's value may not be complete yet. */
  readonly change$ = this.changeSubject$.asObservable();

  override instance(): CustomProductForm {
    return new CustomProductForm(this.services, this.changeSubject$);
  }
}
