import { AddMethod } from '../../core/state/add-method';
import { ProductImpressionEvent } from '../../core/state/event.models';

interface DataLayerEntry {
  event?: string;
  addMethod?: string;
  item_list_name?: string;
}

/** Marks what the tag manager was last told: the item that was added is one that the app had suggested. */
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
