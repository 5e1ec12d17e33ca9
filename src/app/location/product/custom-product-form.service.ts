import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { ProductFormValue } from '../../../core/product/product-form-groups';
import { ProductFormService } from '../../../core/product/product-form.service';
import { CustomProductForm } from './custom-product-form';

/**
 * Makes the brand's option forms, which all tell of their changes here. A page with a form to change provides it as
 * `ProductFormService`; forms for one quick add have nothing to tell.
 */
@Injectable({ providedIn: 'root' })
export class CustomProductFormService extends ProductFormService {
  private readonly changeSubject$ = new BehaviorSubject<ProductFormValue | null>(null);
  /** A signal that some option changed: at that moment the form itself still takes the change in. */
  readonly change$ = this.changeSubject$.asObservable();

  override instance(): CustomProductForm {
    return new CustomProductForm(this.services, this.changeSubject$);
  }
}
