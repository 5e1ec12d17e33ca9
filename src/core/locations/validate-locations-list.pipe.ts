import { Pipe, PipeTransform } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';

/** Leaves out whatever is no restaurant. */
@Pipe({ name: 'validateLocationsList' })
export class ValidateLocationsListPipe implements PipeTransform {
  transform(list?: unknown[] | null): Restaurant[] {
    return (list ?? []).filter((entry) => entry instanceof Restaurant);
  }
}
