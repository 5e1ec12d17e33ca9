/*
 * Shows the details of one item with the inherited computed values, and adds a title for it.
 */
import { Component, computed } from '@angular/core';
import { SvgIconComponent } from '../shell/svg-icon.component';
import { ProductDetailsModalBase } from './product-details-modal.base';

@Component({
  selector: 'product-details',
  templateUrl: './product-details.component.html',
  styles: 'img { height: 8rem; object-fit: contain; } .receipt { mask: none; padding: 0; }',
  imports: [SvgIconComponent],
})
export class ProductDetailsComponent extends ProductDetailsModalBase {
  protected readonly title = computed(() => {
    const item = this.categoryProduct() ?? this.control()?.value;
    // An option's value has a `name`; a group's has none, so its `description` is the title.
    return item && ('name' in item ? item.name : item.description);
  });
}
