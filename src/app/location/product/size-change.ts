import { Choice, errorsOf, hasTooMany, hasTooMuch } from '../../../core/product/option-rules';
import { ModifierFormValue, OptionFormValue } from '../../../core/product/product-form-groups';

type Choices = Choice & { modifiers: { options: Choices[] }[] };

const NOT_CHOSEN: Choice = { selected: false, quantity: 0 };

/** Letters and blanks alone: "Coke®" is "Coke". */
export const cleanName = (name: string) => name.replace(/[^A-Za-z ]/g, '');

/**
 * What a guest chose and took off in the groups of one size, for the groups of another that have the same names. What the new
 * size alone offers stays as it comes, and so does a group that doesn't allow those choices.
 */
export function carryChoices(from: ModifierFormValue[], to: ModifierFormValue[]): { options: Choices[] }[] {
  return to.map((group) => {
    const name = group.description?.toLowerCase();
    const source = from.find(({ description }) => description?.toLowerCase() === name);
    const twins = group.options.map((option) => source?.options.find((other) => isTwin(other, option)));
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

const isTwin = (one: OptionFormValue, other: OptionFormValue) => cleanName(one.name) === cleanName(other.name);

const isAllowed = (group: ModifierFormValue, choices: Choice[]) =>
  !errorsOf(group, choices) && !hasTooMany(group, choices) && !hasTooMuch(group, choices);
