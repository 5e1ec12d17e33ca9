import { Pipe, PipeTransform } from '@angular/core';
import { AbstractControl } from '@angular/forms';

/** True once an option and its siblings together have reached the quantity that is allowed for all of them. */
@Pipe({ name: 'maxAggregateQuantityDisabled' })
export class MaxAggregateQuantityDisabledPipe implements PipeTransform {
  transform(option: AbstractControl, siblings?: { quantity: number }[] | null): boolean {
    const maximum = option.value?.maxaggregatequantity;
    return maximum > 0 && !!siblings?.length && siblings.reduce((sum, { quantity }) => sum + quantity, 0) >= maximum;
  }
}
