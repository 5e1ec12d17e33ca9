/*
 * Turns a product that a member saves, sent with chain-wide ids only, into a full record with
 * names, defaults and the time of saving. The product is looked up in the global menu, and the
 * nested choices are named recursively.
 */
import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import { productById } from '../menu/menu';
import { optionsByChainId } from '../menu/menu-chain';
import { productIdAt } from '../menu/menu-ids';
import { GLOBAL_MENU } from '../stores/stores.data';

export interface SavedChoice {
  chainchoiceid: number;
  quantity?: number;
  choices?: SavedChoice[] | null;
}
export interface SavedBody {
  name?: string;
  product?: { chainproductid: number; quantity?: number; choices?: SavedChoice[] | null };
}

/** Adds names from the menu, because the app sends only chain-wide ids. */
export function savedProduct({ name = '', product }: SavedBody, available = true) {
  // The name `fail`, in any case, triggers an ordering error for tests, before the product is even
  // looked up.
  if (name.toLowerCase() === 'fail') throw Refusal.ordering(860);
  const known = productById(productIdAt(GLOBAL_MENU, Number(product?.chainproductid)));
  if (!product || !known) throw Refusal.notFound('There is no such product.');
  // The default covers missing choices and `?? []` covers null, which ends the recursion. An
  // unknown option keeps its id and gets an empty name.
  const withNames = (choices: SavedChoice[] | null = []): unknown[] =>
    (choices ?? []).map(({ chainchoiceid, quantity = 1, choices: inside }) => ({
      name: optionsByChainId.get(Number(chainchoiceid))?.name ?? '',
      chainchoiceid,
      quantity,
      choices: withNames(inside),
    }));
  return {
    name,
    datecreated: clock.now().toISOString(),
    product: {
      name: known.name,
      chainproductid: known.chainproductid,
      quantity: product.quantity ?? 1,
      recipient: '',
      specialinstructions: '',
      availability: { available },
      choices: withNames(product.choices),
    },
  };
}
