import { hasMetadata } from '../models/menu-metadata';
import { MetadataEntry } from '../models/metadata.model';
import {
  Choice,
  GroupLimits,
  NOT_CHOSEN,
  hasTooMany,
  hasTooMuch,
  isChosen,
  isCounted,
  isRequired,
  leastOf,
  takesOne,
} from './option-rules';
import { shareEvenly, shareSides } from './quantity-sharing';

type Group = GroupLimits & { metadata: MetadataEntry[] };

const put = (choices: Choice[], index: number, choice: Choice) =>
  choices.map((other, at) => (at === index ? choice : other));

/**
 * Applies the rules of a group after one option was changed. `before` is its previous state, which it keeps if the
 * change isn't allowed.
 */
export function applyRules(group: Group, choices: Choice[], index: number, before: Choice): Choice[] {
  const { selected, quantity } = choices[index];
  if (selected === before.selected && quantity === before.quantity) return choices;
  const changed = syncChoice(group, choices[index], before);
  const refused = put(choices, index, before);
  const wanted = put(choices, index, changed);
  const isNew = changed.selected && !before.selected;

  if (isNew && !takesOne(group) && hasTooMany(group, wanted)) return refused;
  const chosen = isNew && takesOne(group) ? wanted.map((choice) => (choice === changed ? choice : NOT_CHOSEN)) : wanted;
  if (isCounted(group)) return settleQuantities(group, chosen, index, before) ?? refused;
  // Without quantities, the last choice of a required group can only be replaced.
  return isRequired(group) && !chosen.some(isChosen) ? refused : chosen;
}

/**
 * Adjusts quantity and selection to each other, whichever has changed. Quantities between 0 and the minimum don't
 * exist: plus changes 0 to the minimum, and minus changes the minimum to 0.
 */
function syncChoice(group: GroupLimits, { selected, quantity }: Choice, before: Choice): Choice {
  const least = leastOf(group);
  if (selected !== before.selected) {
    if (!selected) return NOT_CHOSEN;
    return { selected, quantity: isCounted(group) ? Math.max(least, quantity) : 1 };
  }
  const isNone = quantity <= 0 || (quantity < before.quantity && quantity < least);
  return isNone ? NOT_CHOSEN : { selected: true, quantity: Math.max(least, quantity) };
}

/**
 * Divides the total quantity between the options, if the group requires it. Returns `null` if an increase exceeds a
 * limit.
 */
function settleQuantities(group: Group, choices: Choice[], index: number, before: Choice): Choice[] | null {
  const { quantity } = choices[index];
  const shared = shareOut(group, choices, index, before);
  return quantity > before.quantity && hasTooMuch(group, shared) ? null : shared;
}

function shareOut(group: Group, choices: Choice[], index: number, before: Choice): Choice[] {
  const total = group.maxaggregatequantity;
  const { selected } = choices[index];
  const isTurned = selected !== before.selected;
  if (!(total > 0)) return choices;
  if (hasMetadata(group, 'sides', 'half-side')) return shareSides(total, choices, index, !isTurned);
  const isShared = hasMetadata(group, 'sides', 'half-whole') || hasMetadata(group, 'distribute', 'auto');
  return isShared && isTurned ? shareEvenly(total, choices, selected ? index : null) : choices;
}
