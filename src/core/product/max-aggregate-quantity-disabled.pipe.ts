import { Pipe, PipeTransform } from '@angular/core';
import { AbstractControl } from '@angular/forms';

/** Whether an option and its siblings have reached their common maximum quantity. */
@Pipe({ name: 'maxAggregateQuantityDisabled' })
export class MaxAggregateQuantityDisabledPipe implements PipeTransform {
  transform(option: AbstractControl, siblings?: { quantity: number }[] | null): boolean {
    const maximum = option.value?.maxaggregatequantity;
    return maximum > 0 && !!siblings?.length && siblings.reduce((sum, { quantity }) => sum + quantity, 0) >= maximum;
  }
}
