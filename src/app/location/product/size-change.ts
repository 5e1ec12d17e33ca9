import { Choice, NOT_CHOSEN, errorsOf, hasTooMany, hasTooMuch } from '../../../core/product/option-rules';
import { ModifierFormValue, OptionFormValue } from '../../../core/product/product-form-groups';

type Choices = Choice & { modifiers: { options: Choices[] }[] };

/** Keeps only letters and spaces: "Coke®" becomes "Coke". */
export const cleanName = (name: string) => name.replace(/[^A-Za-z ]/g, '');

/**
 * Transfers the guest's choices from the groups of one size to those of another with the same names. Options that only
 * the new size has keep their defaults, if the limits allow that. A group that doesn't allow the choices keeps all its
 * defaults.
 */
export function carryChoices(from: ModifierFormValue[], to: ModifierFormValue[]): { options: Choices[] }[] {
  return to.map((group) => {
    const name = group.description.toLowerCase();
    const source = from.find(({ description }) => description.toLowerCase() === name);
    const twins = twinsOf(group.options, source?.options ?? []);
    const carried = group.options.map((option, index) => twins[index] ?? option);
    const withoutOwn = group.options.map((_, index) => twins[index] ?? NOT_CHOSEN);
    const choices = [carried, withoutOwn].find((wanted) => isAllowed(group, wanted)) ?? group.options;
    return {
      options: group.options.map((option, index) => ({
        selected: choices[index].selected,
        quantity: choices[index].quantity,
        modifiers: carryChoices(twins[index]?.modifiers ?? [], option.modifiers),
      })),
    };
  });
}

/**
 * Returns for each option the one with the same name in `source`, or else a similar one that no other option matches
 * exactly: "Coke®" for "Coke", but not "6 Piece" for "20 Piece" if both sizes have "6 Piece".
 */
function twinsOf(options: OptionFormValue[], source: OptionFormValue[]): (OptionFormValue | undefined)[] {
  const names = options.map(({ name }) => name);
  const others = source.filter(({ name }) => !names.includes(name));
  return names.map(
    (name) =>
      source.find((other) => other.name === name) ?? others.find((other) => cleanName(other.name) === cleanName(name)),
  );
}

const isAllowed = (group: ModifierFormValue, choices: Choice[]) =>
  !errorsOf(group, choices) && !hasTooMany(group, choices) && !hasTooMuch(group, choices);
