/*
 * Adds, changes, removes, moves and copies basket lines. `addLines` and `changeLines` build the
 * whole future list first and hand it to `accept`, which stores it only when no touched line has a
 * problem. `transfer` and `reorder` skip `accept` and match lines against a menu or their
 * availability instead. Problems with lines come back as messages, while a thrown `Refusal` fails
 * the whole request.
 */
import { Refusal } from '../ground/errors';
import { sum } from '../ground/money';
import { nextId, type BasketLine, type LineInput, type Member, type OpenBasket, type State } from '../ground/state';
import { menuOf, productById } from '../menu/menu';
import { kitchenDataOf } from '../stores/stores';
import { createBasket, storeOf } from './baskets';
import { timeKey } from './checks';
import { faultsOf, isOffSale, optionsOf, problemOf } from './lines';

/** A line in a request. `productid` is the menu product's id when adding, and the line's id when changing. */
export interface LineBody extends Omit<LineInput, 'quantity' | 'choices'> {
  /**
   * Names the new product in a change; without it, the line keeps its product.
   */
  productId?: number;
  quantity?: number;
  choices?: { choiceid: number; quantity?: number }[];
}

type Problem = { message: string };

/** Adds all lines, or none if one is refused. */
export function addLines(state: State, basket: OpenBasket, asked: LineBody[]): Problem[] {
  if (asked.some((line) => faultsOf(line).addingFails)) throw Refusal.ordering(202, 'This item cannot be added.');
  // `addedFor` records the time choice at this moment, so that the checks before payment can tell
  // whether the guest has changed it since.
  const added = asked.map((line) => ({ ...cleaned(line), id: nextId(state), addedFor: timeKey(basket) }));
  return accept(basket, added, [...basket.lines, ...added]);
}

export function changeLines(basket: OpenBasket, asked: LineBody[]): Problem[] {
  const changed: BasketLine[] = [];
  for (const body of asked) {
    const line = basket.lines.find(({ id }) => id === Number(body.productid));
    // Returning here discards the changes gathered so far.
    if (!line) return [{ message: 'This item is no longer in your bag.' }];
    if (faultsOf(line).stays) return [{ message: `${productById(line.productid)?.name} cannot be changed.` }];
    // `line` supplies `id` and `addedFor`, and `cleaned` replaces all the rest. A body without a
    // quantity therefore sets 1, even if the line had 3.
    changed.push({ ...line, ...cleaned({ ...body, productid: body.productId ?? line.productid }) });
  }
  // Keeps the order of the lines; if one line is named twice, its first change counts.
  const lines = basket.lines.map((line) => changed.find(({ id }) => id === line.id) ?? line);
  return accept(basket, changed, lines);
}

export function removeLine(basket: OpenBasket, lineId: number): Problem[] {
  const line = basket.lines.find(({ id }) => id === lineId);
  if (!line) return [{ message: 'This item is no longer in your bag.' }];
  if (faultsOf(line).stays) return [{ message: `${productById(line.productid)?.name} cannot be taken out.` }];
  basket.lines = basket.lines.filter((other) => other !== line);
  return [];
}

function accept(basket: OpenBasket, touched: BasketLine[], lines: BasketLine[]): Problem[] {
  // Each line reports its first problem only, and the limit is checked last.
  const problems = touched
    .map((line) => faultsOf(line).notAdded ?? problemOf(line, basket.vendorid) ?? basketLimitProblem(line, lines))
    .filter((message) => message !== null);
  if (!problems.length) basket.lines = lines;
  return problems.map((message) => ({ message }));
}

/** Checks the product's limit for the whole basket, across all lines. */
function basketLimitProblem({ productid }: BasketLine, lines: BasketLine[]) {
  const { name, maximumbasketquantity } = productById(productid) ?? {};
  // `lines` is the future list, so a changed line counts with its new quantity. With a limit of 5,
  // two lines of 3 make 6 and are refused.
  const wanted = sum(lines.filter((line) => line.productid === productid).map(({ quantity }) => quantity));
  return maximumbasketquantity && wanted > maximumbasketquantity
    ? `${name}: no more than ${maximumbasketquantity} in one order.`
    : null;
}

/** Returns only the fields that an order stores, with defaults for missing ones. */
export const cleaned = (line: LineBody): Required<LineInput> => ({
  productid: Number(line.productid),
  quantity: Number(line.quantity ?? 1),
  specialinstructions: line.specialinstructions ?? '',
  recipient: line.recipient ?? '',
  choices: (line.choices ?? []).map((choice) => ({
    choiceid: Number(choice.choiceid),
    quantity: Number(choice.quantity ?? 1),
  })),
});

/** Moves a basket to another restaurant. Returns the names of items that aren't sold there. */
export function transfer(basket: OpenBasket, vendorid: number): string[] {
  const store = storeOf({ vendorid });
  if (!store.supportsbaskettransfers) throw Refusal.ordering(202, 'A bag cannot be moved to this restaurant.');
  const stays = basket.lines.map((line) => faultsOf(line).notMoved).find(Boolean);
  if (stays) throw Refusal.ordering(202, stays);
  const moved = basket.lines.map((line) => movedLine(line, vendorid));
  // Needs `moved` with its `null` entries, because the two lists are matched by index.
  const left = basket.lines.filter((_line, index) => !moved[index]);
  basket.vendorid = vendorid;
  basket.lines = moved.filter((line) => line !== null);
  // A chosen time that survives the move is not checked here; `refusalOf` checks it against the
  // new restaurant.
  if (!store.supportedtimemodes.includes(basket.timemode))
    Object.assign(basket, { timemode: 'asap', timewanted: null });
  const { modes } = kitchenDataOf(vendorid);
  if (!modes.includes(basket.deliverymode)) Object.assign(basket, { deliverymode: modes[0], deliveryaddress: null });
  return left.map(({ productid }) => productById(productid)?.name ?? '');
}

/** Returns the line without options that the new restaurant lacks; `null` if it doesn't sell the product now. */
function movedLine(line: BasketLine, vendorid: number): BasketLine | null {
  const chain = productById(line.productid)?.chainproductid;
  const product = menuOf(vendorid)
    ?.categories.flatMap(({ products }) => products)
    .find(({ chainproductid }) => chainproductid === chain);
  if (!product || product.availability.isdisabled) return null;
  const before = optionsOf(line.productid);
  // Turns the new product's options round, from chain id to option id. If old option 71 and new
  // option 505 share chain id 9, choice 71 becomes 505; a choice without a match is dropped.
  const after = new Map([...optionsOf(product.id)].map(([id, { option }]) => [option.chainoptionid, id]));
  const choices = line.choices.flatMap(({ choiceid, quantity }) => {
    const id = after.get(before.get(choiceid)?.option.chainoptionid ?? 0);
    return id ? [{ choiceid: id, quantity }] : [];
  });
  return { ...line, productid: product.id, choices };
}

interface Reorder {
  vendorid: number;
  lines: LineInput[];
  member: Member | null;
  /** Whether to leave out unavailable items. Otherwise, one such item makes the whole reorder fail. */
  skipUnavailable?: boolean;
}

/** Creates a basket with the lines of an order or a favourite. */
export function reorder(state: State, { vendorid, lines, member, skipUnavailable }: Reorder): OpenBasket {
  const missing = lines.filter((line) => isOffSale(line) || faultsOf(line).goneOnceOrdered);
  if (missing.length && !skipUnavailable) {
    const [first] = missing;
    // Code 211 names a single sold-out item; several, or one that is `goneOnceOrdered`, give 224.
    const only = missing.length === 1 && !faultsOf(first).goneOnceOrdered;
    throw only ? Refusal.ordering(211, `${productById(first.productid)?.name} is sold out.`) : Refusal.ordering(224);
  }
  // Created only after the check, so a refused reorder leaves no basket in the state.
  const basket = createBasket(state, vendorid, member?.id ?? null);
  basket.lines = lines
    .filter((line) => !missing.includes(line))
    .map((line) => ({ ...cleaned(line), id: nextId(state), addedFor: timeKey(basket) }));
  return basket;
}
