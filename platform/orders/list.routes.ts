/*
 * Serves the lists that belong to a signed-in member, from recent orders to saved accounts and
 * rewards. Each route finds the member with `requireMember` and reads or changes the arrays on
 * that member in the platform's state. Favorites and orders are kept in a raw form and turned into
 * answers on each request, so they show the present state of the menu and the stores.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';

import { cleaned } from '../baskets/basket-lines';
import { storeOf } from '../baskets/baskets';
import { takesOrders } from '../baskets/checks';
import { faultsOf, isOffSale, lineOf } from '../baskets/lines';
import { clock, DAY } from '../ground/clock';
import { Refusal } from '../ground/errors';
import { nextId, type Member, type Platform } from '../ground/state';
import { requireMember } from '../http/caller';
import { GONE_STORE } from '../members/members.data';
import { basketRewardsOf } from '../members/offers';
import { savedProduct, type SavedBody } from '../members/saved-products';
import { productById } from '../menu/menu';
import { storeById, windowOf } from '../stores/stores';
import { orderNow, startOnFirstRequest } from './orders';

/** A member's lists. `toCurrentPath` has already removed the token from their paths. */
export function listRoutes(app: FastifyInstance, platform: Platform) {
  const idOf = (request: FastifyRequest) => (request.params as { id: string }).id;
  // Registers a DELETE route for one list. `remove` gets the id as text from the path, so numeric
  // ids must be turned into strings before comparing. An id that isn't in the list removes
  // nothing, and the answer is still an empty object.
  const addRemovalRoute = (list: string, remove: (member: Member, id: string) => void) =>
    app.delete(`/olo/users/${list}/:id`, async (request) => {
      remove(requireMember(platform.state, request), idOf(request));
      return {};
    });

  app.get('/olo/users/recentorders', async (request) => ({
    orders: recentOrders(platform, requireMember(platform.state, request)),
  }));

  app.get('/olo/users/faves', async (request) => ({ faves: requireMember(platform.state, request).faves.map(faveOf) }));
  app.post<{ Body: { basketid?: string; description?: string } }>('/olo/users/faves', async (request) => {
    const member = requireMember(platform.state, request);
    saveFave(platform, member, request.body);
    return { faves: member.faves.map(faveOf) };
  });
  addRemovalRoute('faves', (member, id) => {
    member.faves = member.faves.filter((fave) => String(fave.id) !== id);
  });

  app.get('/olo/users/favelocations', async (request) => {
    const { favelocations } = requireMember(platform.state, request);
    // `storeById` must know each id in the list: the `!` only quiets the type check, and
    // `undefined` would throw at `restaurant.id`.
    const stores = favelocations.map((id) => storeById(id, windowOf(request.query))!);
    return { favelocations: stores.map((restaurant) => ({ id: restaurant.id, name: restaurant.name, restaurant })) };
  });
  app.post('/olo/users/favelocations/:id', async (request) => {
    const member = requireMember(platform.state, request);
    const { id, name } = storeOf({ vendorid: Number(idOf(request)) });
    // Adding a store twice keeps one entry and gives the same answer.
    if (!member.favelocations.includes(id)) member.favelocations.push(id);
    return { id, name };
  });
  addRemovalRoute('favelocations', (member, id) => {
    member.favelocations = member.favelocations.filter((storeId) => String(storeId) !== id);
  });

  app.get('/olo/users/savedproducts', async (request) => ({
    savedproducts: requireMember(platform.state, request).savedproducts,
  }));
  app.post<{ Body: SavedBody }>('/olo/users/savedproducts', async (request) => {
    const saved = { id: nextId(platform.state), ...savedProduct(request.body) };
    requireMember(platform.state, request).savedproducts.push(saved);
    return { id: saved.id };
  });
  addRemovalRoute('savedproducts', (member, id) => {
    member.savedproducts = member.savedproducts.filter((saved) => String(saved.id) !== id);
  });

  app.get('/olo/users/userdeliveryaddresses', async (request) => ({
    deliveryaddresses: requireMember(platform.state, request).addresses,
  }));
  addRemovalRoute('userdeliveryaddresses', (member, id) => {
    member.addresses = member.addresses.filter((address) => String(address.id) !== id);
  });

  app.get('/olo/users/billingaccounts', async (request) => ({
    billingaccounts: requireMember(platform.state, request).accounts,
  }));
  // `accountid` is compared as it is, without the `String` that the numeric ids of the other lists
  // need.
  addRemovalRoute('billingaccounts', (member, id) => {
    member.accounts = member.accounts.filter(({ accountid }) => accountid !== id);
  });

  app.get('/olo/users/qualifyingrewards', async (request) => ({
    rewards: basketRewardsOf(requireMember(platform.state, request)),
  }));
}

/**
 * Newest first, from the last 90 days. The comparison is strict, so an order placed exactly 90
 * days ago is left out. Sorting works on a new array and leaves the order of `state.orders` alone.
 */
function recentOrders({ state }: Platform, member: Member) {
  const since = clock.now().getTime() - 90 * DAY;
  const orders = [...state.orders.values()].filter(
    ({ memberId, placedAt }) => memberId === member.id && placedAt > since,
  );
  // Runs before `orderNow`, so that the answers already describe started orders.
  orders.forEach(startOnFirstRequest);
  return orders.sort((one, other) => other.placedAt - one.placedAt).map(orderNow);
}

/**
 * Lines are numbered by position, so the third line has id 3 whatever id it was saved with. One
 * disabled line disables the whole favorite. If the store is no longer found, the name comes from
 * `GONE_STORE` and `online` is false.
 */
function faveOf({ id, name, vendorid, lines }: Member['faves'][number]) {
  const store = storeById(vendorid);
  const products = lines.map((line, index) => lineOf({ ...line, id: index + 1 }));
  const disabled = products.some((line) => line.disabled);
  const vendorname = store?.name ?? GONE_STORE.vendorname;
  return { id, name, vendorid, vendorname, disabled, online: !!store && takesOrders(store), products };
}

/**
 * Saves a basket's lines under a name. The checks all come before the push, so a refused request
 * leaves the favorites unchanged.
 */
function saveFave(
  { state }: Platform,
  member: Member,
  { basketid, description }: { basketid?: string; description?: string },
) {
  // A missing `basketid` becomes the text "undefined" and ends in the not-found refusal, like an
  // unknown id.
  const basket = state.baskets.get(String(basketid));
  if (!basket) throw Refusal.notFound('There is no such basket.');
  // A basket without a member can be saved by any member, but one that belongs to somebody else is
  // refused.
  if (basket.memberId && basket.memberId !== member.id) throw Refusal.ordering(101);
  // Trimmed first and then cut to 24 characters, so leading spaces don't use up the length. A
  // blank name is refused, and so is "fail" in any letter case.
  const name = String(description ?? '')
    .trim()
    .slice(0, 24);
  if (!name || name.toLowerCase() === 'fail') throw Refusal.ordering(202, 'This name cannot be used.');
  // `goneOnceOrdered` counts only once the basket was submitted; before that, such a line can be
  // saved. One line that is gone refuses the whole favorite, and the message names each such
  // product.
  const gone = basket.lines.filter((line) => isOffSale(line) || (basket.submitted && faultsOf(line).goneOnceOrdered));
  if (gone.length) {
    const names = gone.map(({ productid }) => productById(productid)?.name).join(', ');
    throw Refusal.ordering(202, `${names} is currently unavailable.`);
  }
  member.faves.push({ id: nextId(state), name, vendorid: basket.vendorid, lines: basket.lines.map(cleaned) });
}
