import { BasketProduct } from '../models/basket-product.model';
import { ModifierOption, OptionGroup } from '../models/option-group.model';
import { Choice, GroupLimits, isFull, isRequired, leastOf } from './option-rules';
import { ModifierFormGroup, OptionFacts, OptionFormGroup } from './product-form-groups';

/** The choices of an edited line: the quantity by option id. */
type LineChoices = Map<number, number>;

/** Creates the form groups of a product, for a new item or an edited line. */
export function formGroupsOf(
  groups: OptionGroup[] | null | undefined,
  line: BasketProduct | null,
): ModifierFormGroup[] {
  const choices = line?.choices.map(({ choiceid, quantity }) => [choiceid, Number(quantity ?? 1)] as const);
  return modifierGroups(groups, choices ? new Map(choices) : null);
}

const modifierGroups = (groups: OptionGroup[] | null | undefined, line: LineChoices | null): ModifierFormGroup[] =>
  (groups ?? []).map((group) => modifierGroup(group, line));

function modifierGroup(group: OptionGroup, line: LineChoices | null): ModifierFormGroup {
  const { id, product_id, description, explanationtext, metadata } = group;
  const limits = limitsOf(group);
  const choices = firstChoices(group, line);
  const isClosed = isFull(group, choices);
  const options = group.options.map((option, index) => {
    const disabled = isClosed && !choices[index].selected ? true : null;
    // Below options that aren't in the line, use the defaults.
    const nested = modifierGroups(option.modifiers, line?.has(option.id) ? line : null);
    return new OptionFormGroup(factsOf(option, limits), choices[index], disabled, nested);
  });
  const facts = { id, product_id, description, explanationtext, metadata, hidden: group.isHidden(), ...limits };
  return new ModifierFormGroup(facts, options);
}

/**
 * Returns the defaults for a new item, or the choices of an edited line. A required group without a choice also gets
 * its defaults, for example after a change of the menu.
 */
function firstChoices(group: OptionGroup, line: LineChoices | null): Choice[] {
  const isInLine = group.options.some(({ id }) => line?.has(id));
  const isNew = !line || (!isInLine && isRequired(group));
  return group.options.map(({ id, isdefault }) => {
    const quantity = isNew ? (isdefault ? leastOf(group) : 0) : (line.get(id) ?? 0);
    return { selected: quantity > 0, quantity };
  });
}

function factsOf(option: ModifierOption, limits: GroupLimits): OptionFacts {
  const { id, optiongroup_id, chainoptionid, name, cost, isdefault } = option;
  const { basecalories, maxcalories, availability, metadata } = option;
  return {
    ...limits,
    id,
    optiongroup_id,
    chainoptionid,
    name,
    cost,
    isdefault,
    basecalories,
    maxcalories,
    availability,
    metadata,
  };
}

function limitsOf(group: OptionGroup): GroupLimits {
  return {
    mandatory: group.mandatory,
    minselects: group.minselects,
    maxselects: group.maxselects,
    supportschoicequantities: group.supportschoicequantities,
    choicequantityincrement: group.choicequantityincrement,
    minchoicequantity: group.minchoicequantity,
    maxchoicequantity: group.maxchoicequantity,
    minaggregatequantity: group.minaggregatequantity,
    maxaggregatequantity: group.maxaggregatequantity,
  };
}

/** Returns all options at and below a control. */
export function optionsAt(control: ModifierFormGroup | OptionFormGroup): OptionFormGroup[] {
  if (control instanceof ModifierFormGroup) return control.controls.options.controls.flatMap(optionsAt);
  return [control, ...control.controls.modifiers.controls.flatMap(optionsAt)];
}
