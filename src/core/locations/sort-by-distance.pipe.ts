import { Pipe, PipeTransform } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';

/** Sorts by distance. Leaves a list without distances as it is. */
@Pipe({ name: 'sortByDistance' })
export class SortByDistancePipe implements PipeTransform {
  transform(list?: Restaurant[] | null): Restaurant[] {
    return [...(list ?? [])].sort((a, b) => (a.distance && b.distance ? a.distance - b.distance : 0));
  }
}
