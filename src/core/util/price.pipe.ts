import { Pipe, PipeTransform } from '@angular/core';
import { price } from './price';

/** Shows an amount as a price. Angular's `CurrencyPipe` would make the start of the app larger. */
@Pipe({ name: 'price' })
export class PricePipe implements PipeTransform {
  transform(amount: number | null | undefined): string | null {
    return typeof amount === 'number' ? price(amount) : null;
  }
}
