import { Pipe, PipeTransform } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';

/** Removes entries that aren't restaurants. */
@Pipe({ name: 'validateLocationsList' })
export class ValidateLocationsListPipe implements PipeTransform {
  transform(list?: unknown[] | null): Restaurant[] {
    return (list ?? []).filter((entry) => entry instanceof Restaurant);
  }
}
