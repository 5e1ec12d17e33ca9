import { Component, input, output } from '@angular/core';
import { MaxAggregateQuantityDisabledPipe } from '../../core/product/max-aggregate-quantity-disabled.pipe';
import { OptionFormGroup } from '../../core/product/product-form-groups';
import { QuantitySelectorBase } from '../../core/product/quantity-selector.base';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/** Plus and minus buttons to change a quantity. */
@Component({
  selector: 'app-custom-quantity-selector',
  templateUrl: './custom-quantity-selector.component.html',
  styleUrl: './custom-quantity-selector.component.css',
  imports: [MaxAggregateQuantityDisabledPipe, SvgIconComponent],
})
export class CustomQuantitySelectorComponent extends QuantitySelectorBase {
  readonly compactStyle = input(false);
  /** Whether a tap on the quantity 0 adds one, like a tap on the surrounding card. */
  readonly allowPropagation = input(false);
  /** Whether minus can set 0. Otherwise the quantity stays at the minimum, and the parent decides after `setZero`. */
  readonly allowSetZero = input(false);

  readonly setZero = output<Event>();

  /** All options in the group of the bound option, if there is one. */
  protected get siblings() {
    const control = this.control();
    return control instanceof OptionFormGroup ? control.group?.value.options : null;
  }

  protected get isOffered(): boolean {
    return this.allowPropagation() && !this.quantity;
  }

  protected get isAtMinimum(): boolean {
    const { quantity } = this;
    const least = Math.max(this.min(), this.control()?.value.minchoicequantity || 0);
    return quantity <= 0 || (quantity <= least && (!this.delete() || this.isUtensilSelector()));
  }

  override updateValue(event: Event, step: number): void {
    if (this.exceedsLimit(step)) {
      event.stopPropagation();
      return;
    }
    const isEnd = this.quantity + step === 0;
    if (isEnd && !this.allowSetZero()) {
      event.preventDefault();
      this.value.set(this.min());
      this.emitQuantity(this.min());
    }
    if (isEnd) this.setZero.emit(event);
    if (!isEnd || this.allowSetZero()) super.updateValue(event, step);
  }

  /** Whether the step exceeds a limit. Such a tap doesn't reach the elements around the selector. */
  private exceedsLimit(step: number): boolean {
    if (step > 0) return this.quantity >= this.max();
    return this.isAtMinimum || this.control()?.value.selected === false;
  }
}
