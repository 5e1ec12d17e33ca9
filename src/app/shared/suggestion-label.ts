import { AddMethod } from '../../core/state/add-method';
import { ProductImpressionEvent } from '../../core/state/event.models';

interface DataLayerEntry {
  event?: string;
  addMethod?: string;
  item_list_name?: string;
}

/** Marks the last `add_to_cart` event of the tag manager as an item that the app has suggested. */
export function labelSuggestion(isOnBagPage: boolean): void {
  const { dataLayer } = globalThis as { dataLayer?: DataLayerEntry[] };
  const entries = [...(dataLayer ?? [])].reverse();
  const added = entries.find(({ event }) => event === 'add_to_cart');
  if (!added) return;
  added.addMethod = AddMethod.CROSS_SELL;
  if (!isOnBagPage) return;
  added.item_list_name = ProductImpressionEvent.RECOMMENDED;
  const selected = entries.find(({ event, item_list_name }) => event === 'select_item' && !item_list_name);
  if (selected) selected.item_list_name = AddMethod.UPSELL;
}
