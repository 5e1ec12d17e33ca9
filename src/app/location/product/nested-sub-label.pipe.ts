/*
 * Turns selected options into one line of text, including the choices nested below them.
 * `describeChoices` describes each selected option, `describe` adds what `chosenBelow` finds, and
 * that calls `describeChoices` again, until nothing below is selected.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { ModifierFormValue, OptionFormValue } from '../../../core/product/product-form-groups';

/** Returns the selected options in a group or below an option: "Bacon (+1.50), Cheese (2)". */
@Pipe({ name: 'nestedSubLabel' })
export class NestedSubLabelPipe implements PipeTransform {
  transform(value: ModifierFormValue | OptionFormValue | null | undefined, hideCost = false): string {
    if (!value) return '';
    return 'options' in value ? describeChoices(value, hideCost) : chosenBelow(value, hideCost);
  }
}

export const describeChoices = ({ options }: ModifierFormValue, hideCost = false): string =>
  options
    .filter(({ selected }) => selected)
    .map((option) => describe(option, hideCost))
    .join(', ');

/**
 * Hidden groups are left out only here, so a group passed directly to `describeChoices` is
 * described even if hidden.
 */
const chosenBelow = ({ modifiers }: OptionFormValue, hideCost: boolean): string =>
  modifiers
    .filter(({ hidden }) => !hidden)
    .map((group) => describeChoices(group, hideCost))
    .filter(Boolean)
    .join(', ');

/**
 * Bacon with cost 1.5 and quantity 2 becomes "Bacon (+1.50) (2)". A cost of 0 shows no price.
 */
function describe(option: OptionFormValue, hideCost: boolean): string {
  const { name, cost, quantity } = option;
  const price = cost && !hideCost ? `(${cost > 0 ? '+' : '-'}${Math.abs(cost).toFixed(2)})` : '';
  return [name, price, quantity > 1 ? `(${quantity})` : '', chosenBelow(option, hideCost)].filter(Boolean).join(' ');
}
