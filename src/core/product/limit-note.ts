import { hasMetadata, metadataValue } from '../models/menu-metadata';
import { isChosen, isCounted, isFull, isRequired, totalOf } from './option-rules';
import { ModifierFormValue } from './product-form-groups';

type WithMetadata = Pick<ModifierFormValue, 'metadata'>;

/** Whether the guest can choose halves. */
export const hasHalves = (group: WithMetadata) => !!metadataValue(group, 'sides');

/** Whether the options share the group's total quantity. */
export const isSharedOut = (group: WithMetadata) => hasHalves(group) || hasMetadata(group, 'distribute', 'auto');

/** Returns a hint why the group accepts no more, or how many choices are missing. The hint may be empty. */
export function limitNote(group: ModifierFormValue): string {
  const { options, minselects, minaggregatequantity, maxselects, maxchoicequantity, maxaggregatequantity } = group;
  const count = options.filter(isChosen).length;
  const total = totalOf(options);
  const missing = Math.max((minselects || 0) - count, isCounted(group) ? (minaggregatequantity || 0) - total : 0);
  if (count && isRequired(group) && missing > 0) return `Choose ${missing} more`;
  if (count < options.length && isFull(group, options)) {
    return `That's all ${maxselects}. Take one off to change.`;
  }
  if (!isCounted(group) || isSharedOut(group)) return '';
  if (total >= (maxaggregatequantity || Infinity)) return `${maxaggregatequantity} is the most in all.`;
  const most = options.find(({ quantity }) => quantity >= (maxchoicequantity || Infinity));
  return most ? `${maxchoicequantity} is the most of ${most.name}.` : '';
}
