import { Directive, effect, input, model, output } from '@angular/core';
import { Observable } from 'rxjs';
import { OptionFormGroup, ProductFormGroup } from './product-form-groups';

/** A changed quantity and its limits. */
export interface QuantityChange {
  value: number;
  min: number;
  max: number;
}

const MOST = 99;

/**
 * Buttons to change a quantity. With `control`, changes that of a product or option. Otherwise changes its own `value`,
 * which the parent can bind both ways to undo a step.
 */
@Directive()
export abstract class QuantitySelectorBase {
  readonly value = model(1);
  readonly min = input(1, { transform: (min: number | null | undefined) => min || 1 });
  readonly max = input(MOST, { transform: (max: number | null | undefined) => Math.min(max || MOST, MOST) });
  readonly disabled = input(false);
  /** Whether the quantity can go below the minimum, down to 0. */
  readonly delete = input(true);
  readonly control = input<ProductFormGroup | OptionFormGroup | null>();
  readonly productId = input<number | null>();
  readonly productName = input<string | null>();
  /** Whether the quantity stops at the minimum, even with `delete`. */
  readonly isUtensilSelector = input(false);

  readonly valueChanged = output<QuantityChange>();

  constructor() {
    effect((onCleanup) => {
      const changes = this.control()?.valueChanges as Observable<unknown> | undefined;
      const subscription = changes?.subscribe(() => this.onChange());
      onCleanup(() => subscription?.unsubscribe());
    });
  }

  get quantity(): number {
    return this.control()?.value.quantity ?? this.value();
  }

  /** Changes the quantity by one step, within the limits. A control emits this change itself. */
  updateValue(event: Event, step: number): void {
    event.preventDefault();
    const quantity = this.quantity + step;
    const least = this.delete() && !this.isUtensilSelector() ? 0 : this.min();
    if (quantity < least || quantity > this.max()) return;
    const control = this.control();
    if (control) {
      (control as OptionFormGroup).patchValue({ quantity, selected: quantity > 0 });
    } else {
      this.value.set(quantity);
      this.onChange();
    }
  }

  onChange(): void {
    this.emitQuantity(this.quantity);
  }

  protected emitQuantity(value: number): void {
    this.valueChanged.emit({ value, min: this.min(), max: this.max() });
  }
}
