/*
 * Turns what the app sends about a saved product into a full record, looking up the name of the
 * product and of its options, at each level, in the menu.
 */
import { clock } from './clock';
import { Refusal } from './errors';
import { optionById, productById } from './menu';

/** The menu that belongs to no restaurant. */
const GLOBAL_MENU = 84451;

export interface SavedChoice {
  chainchoiceid: number;
  quantity?: number;
  choices?: SavedChoice[] | null;
}
export interface SavedBody {
  name?: string;
  product?: { chainproductid: number; quantity?: number; choices?: SavedChoice[] | null };
}

/** The app sends chain ids only; their names are the menu's. */
export function savedProduct({ name = '', product }: SavedBody, available = true) {
  if (name.toLowerCase() === 'fail') throw Refusal.ordering(860);
  // The key is the menu number followed by four digits: chain id 1201 gives 844511201.
  const known = productById(GLOBAL_MENU * 10_000 + Number(product?.chainproductid));
  if (!product || !known) throw Refusal.notFound('There is no such product.');
  // Calls itself for the choices inside a choice. A missing or null list becomes an empty one, and
  // an unknown option keeps its id with an empty name.
  const withNames = (choices: SavedChoice[] | null = []): unknown[] =>
    (choices ?? []).map(({ chainchoiceid, quantity = 1, choices: inside }) => ({
      name: optionById(GLOBAL_MENU * 100_000 + Number(chainchoiceid))?.name ?? '',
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
