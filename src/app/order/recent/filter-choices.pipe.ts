import { Pipe, PipeTransform } from '@angular/core';
import { isChoice } from '../../shared/saved-products/flat-and-filter-sp-choices.pipe';

/** Returns the options that were chosen, without those that are only instructions. */
@Pipe({ name: 'filterChoices' })
export class FilterChoicesPipe implements PipeTransform {
  transform<Choice extends { name?: string }>(choices?: Choice[] | null): Choice[] {
    return (choices ?? []).filter(isChoice);
  }
}
