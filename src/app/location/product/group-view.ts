import { hasMetadata, metadataValue } from '../../../core/models/menu-metadata';
import { ModifierFormValue } from '../../../core/product/product-form-groups';

/**
 * How the default form shows a group: as size buttons, as a card for each option, as cards that open a choice of
 * amounts, as one card for the group, as one card for the group and one for each nested group, or not at all.
 */
export type GroupView = 'sizes' | 'cards' | 'amounts' | 'group' | 'siblings' | 'none';

export function groupView(group: Pick<ModifierFormValue, 'metadata'>): GroupView {
  if (hasMetadata(group, 'group-top', 'true')) return hasMetadata(group, 'pill-layout', 'true') ? 'sizes' : 'none';
  const layout = metadataValue(group, 'layout');
  if (layout === 'render-nested-options-as-sibling') return 'siblings';
  if (layout !== 'render-children-modal') return 'cards';
  const display = metadataValue(group, 'display');
  if (display === 'super-hidden') return 'amounts';
  return display === 'hidden' ? 'cards' : 'group';
}
