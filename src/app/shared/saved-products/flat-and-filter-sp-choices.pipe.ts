import { Pipe, PipeTransform } from '@angular/core';
import { SavedProductChoice } from '../../../core/models/saved-product.model';

type Choices = SavedProductChoice[] | null | undefined;

/** The options of a saved item in one list. Some only tell what to do, as "Choose a Side": they are left out. */
@Pipe({ name: 'flatAndFilterSpChoices' })
export class FlatAndFilterSpChoicesPipe implements PipeTransform {
  transform(choices: Choices): SavedProductChoice[] {
    return this.extractChoices(choices).filter(({ name }) => name && !/^(customize|add extra)$|choose/i.test(name));
  }

  /** Each level before what lies below it. */
  extractChoices(choices: Choices): SavedProductChoice[] {
    return [...(choices ?? []), ...(choices ?? []).flatMap((choice) => this.extractChoices(choice.choices))];
  }
}
