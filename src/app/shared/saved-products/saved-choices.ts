import { BasketChoice } from '../../../core/models/basket-product.model';
import { ModifierOption, OptionGroup } from '../../../core/models/option-group.model';
import { SavedProductChoice } from '../../../core/models/saved-product.model';

/** A chosen option as the platform keeps it: by the id that is the same at every restaurant. */
export interface SavedChoice {
  chainchoiceid: number | undefined;
  quantity?: number;
  /** What is chosen below it; null for an option that has nothing below. */
  choices?: SavedChoice[] | null;
}

/** The chosen options of a line as a tree. What lies below an option that was not chosen is left out. */
export function getChoices(choices: BasketChoice[], groups: OptionGroup[]): SavedChoice[] {
  const quantities = new Map(choices.map(({ optionid, choiceid, quantity }) => [optionid ?? choiceid, quantity || 1]));
  const treeOf = (options: ModifierOption[]): SavedChoice[] =>
    options
      .filter(({ id }) => quantities.has(id))
      .map(({ id, chainoptionid, modifiers }) => ({
        chainchoiceid: chainoptionid,
        quantity: quantities.get(id),
        choices: modifiers?.length ? treeOf(optionsOf(modifiers)) : null,
      }));
  return treeOf(optionsOf(groups));
}

/** All ids of a tree, as one text: equal for the same options in any order and quantity. */
export function getFlatChoicesIds(choices: SavedChoice[] | null | undefined): string {
  const idsOf = (list: SavedChoice[] | null | undefined): string[] =>
    (list ?? []).flatMap(({ chainchoiceid, choices: below }) => [String(chainchoiceid), ...idsOf(below)]);
  return idsOf(choices).sort().join(',');
}

/** The saved options for a line of today's menu. What the menu no longer has is left out, with all below it. */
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
      ...kept.flatMap(({ option, entry }) => getBasketChoices(entry.choices, option.modifiers ?? [])),
    ];
  });
}

const optionsOf = (groups: OptionGroup[]) => groups.flatMap(({ options }) => options);
