import { Pipe, PipeTransform } from '@angular/core';
import { SavedProductChoice } from '../../../core/models/saved-product.model';

type Choices = SavedProductChoice[] | null | undefined;

/** Whether this is a real option, and not only an instruction such as "Choose a Side". */
export function isChoice({ name }: { name?: string | null }): boolean {
  return !!name && !/^(customize|add extra)$|choose/i.test(name);
}

/** Returns the options of a saved item in one list. */
@Pipe({ name: 'flatAndFilterSpChoices' })
export class FlatAndFilterSpChoicesPipe implements PipeTransform {
  transform(choices: Choices): SavedProductChoice[] {
    return this.extractChoices(choices).filter(isChoice);
  }

  /** Returns each level before the options below it. */
  extractChoices(choices: Choices): SavedProductChoice[] {
    return [...(choices ?? []), ...(choices ?? []).flatMap((choice) => this.extractChoices(choice.choices))];
  }
}
