import { Directive, effect, input, model, output } from '@angular/core';
import { Observable } from 'rxjs';
import { OptionFormGroup, ProductFormGroup } from './product-form-groups';

/** What a stepper tells after a step. */
export interface QuantityChange {
  value: number;
  min: number;
  max: number;
}

const MOST = 99;

/**
 * Minus, a number, plus. Given a `control` it steps the quantity of that product or option; without one it keeps its own
 * `value`, which its host binds both ways when it may have to take a step back.
 */
@Directive()
export abstract class QuantitySelectorBase {
  readonly value = model(1);
  readonly min = input(1, { transform: (min: number | null | undefined) => min || 1 });
  readonly max = input(MOST, { transform: (max: number | null | undefined) => Math.min(max || MOST, MOST) });
  readonly disabled = input(false);
  /** Minus may lead below the minimum, down to 0. */
  readonly delete = input(true);
  readonly control = input<ProductFormGroup | OptionFormGroup | null>();
  readonly productId = input<number | null>();
  readonly productName = input<string | null>();
  /** Stops at the minimum, whatever `delete` says. */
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

  /** One step up or down, within the limits. A bound group tells of it itself. */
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
    this.tell(this.quantity);
  }

  protected tell(value: number): void {
    this.valueChanged.emit({ value, min: this.min(), max: this.max() });
  }
}
