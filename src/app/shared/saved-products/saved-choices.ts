import { BasketChoice } from '../../../core/models/basket-product.model';
import { ModifierOption, OptionGroup } from '../../../core/models/option-group.model';
import { SavedProductChoice } from '../../../core/models/saved-product.model';

/** A selected option as the platform stores it, with an id that is the same at every restaurant. */
export interface SavedChoice {
  chainchoiceid: number | undefined;
  quantity?: number;
  /** The selected options below this one; `null` if it has no groups. */
  choices?: SavedChoice[] | null;
}

/** Returns the selected options of a line as a tree, without those below an unselected option. */
export function getChoices(choices: BasketChoice[], groups: OptionGroup[]): SavedChoice[] {
  const quantities = new Map(choices.map(({ optionid, choiceid, quantity }) => [optionid ?? choiceid, quantity || 1]));
  const treeOf = (options: ModifierOption[]): SavedChoice[] =>
    options
      .filter(({ id }) => quantities.has(id))
      .map(({ id, chainoptionid, modifiers }) => ({
        chainchoiceid: chainoptionid,
        quantity: quantities.get(id),
        choices: modifiers.length ? treeOf(optionsOf(modifiers)) : null,
      }));
  return treeOf(optionsOf(groups));
}

/** Returns all ids of a tree as one text, which is equal for the same options in any order and quantity. */
export function getFlatChoicesIds(choices: SavedChoice[] | null | undefined): string {
  const idsOf = (list: SavedChoice[] | null | undefined): string[] =>
    (list ?? []).flatMap(({ chainchoiceid, choices: below }) => [String(chainchoiceid), ...idsOf(below)]);
  return idsOf(choices).sort().join(',');
}

/** Returns the saved options with the ids of the current menu. Omits those that the menu no longer has. */
export function getBasketChoices(
  saved: SavedProductChoice[] | null | undefined,
  groups: OptionGroup[],
): BasketChoice[] {
  return groups.flatMap(({ options }) => {
    const kept = options.flatMap((option) => {
      const entry = saved?.find(({ chainchoiceid }) => chainchoiceid === option.chainoptionid);
      return entry ? [{ option, entry }] : [];
    });
    return [
      ...kept.map(({ option, entry }) => new BasketChoice({ choiceid: option.id, quantity: entry.quantity || 1 })),
      ...kept.flatMap(({ option, entry }) => getBasketChoices(entry.choices, option.modifiers)),
    ];
  });
}

const optionsOf = (groups: OptionGroup[]) => groups.flatMap(({ options }) => options);
