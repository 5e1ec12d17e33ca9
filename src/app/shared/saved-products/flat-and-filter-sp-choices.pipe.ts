import { Pipe, PipeTransform } from '@angular/core';
import { SavedProductChoice } from '../../../core/models/saved-product.model';

type Choices = SavedProductChoice[] | null | undefined;

/** Some options only tell what to do, as "Choose a Side". No list of what was chosen names them. */
export function isChoice({ name }: { name?: string | null }): boolean {
  return !!name && !/^(customize|add extra)$|choose/i.test(name);
}

/** The options of a saved item in one list. */
@Pipe({ name: 'flatAndFilterSpChoices' })
export class FlatAndFilterSpChoicesPipe implements PipeTransform {
  transform(choices: Choices): SavedProductChoice[] {
    return this.extractChoices(choices).filter(isChoice);
  }

  /** Each level before what lies below it. */
  extractChoices(choices: Choices): SavedProductChoice[] {
    return [...(choices ?? []), ...(choices ?? []).flatMap((choice) => this.extractChoices(choice.choices))];
  }
}
