/*
 * Serves the requests about one placed order: showing it, releasing it to the kitchen, announcing
 * the guest, cancelling, editing and signing up from it. Each route gets the order through `find`,
 * which also starts it on its first request. Changes are written to the stored order, mostly as
 * times, and `orderNow` then works out the status for the answer.
 */
import type { FastifyInstance } from 'fastify';

import { basketOf, createBasket } from '../baskets/baskets';
import { faultsOf } from '../baskets/lines';
import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import { nextId, type Member, type PlacedOrder, type Platform, type State } from '../ground/state';
import { memberOf } from '../http/caller';
import { tenDigits } from '../members/identity';
import { recordPlacedOrder } from '../members/loyalty';
import { memberByEmail, profileAnswer, welcomeMember } from '../members/members';
import { cancelOrder, deliveriesOf, isForLater, orderNow, startOnFirstRequest } from './orders';

interface OfOrder {
  Params: { id: string };
}

export function orderRoutes(app: FastifyInstance, platform: Platform) {
  // Routes should use this rather than read `state.orders` themselves, or an order might be
  // answered without having been started.
  const find = (id: string): PlacedOrder => {
    const placed = platform.state.orders.get(id);
    if (!placed) throw Refusal.notFound('There is no such order.');
    startOnFirstRequest(placed);
    return placed;
  };

  app.get<OfOrder>('/olo/orders/:id', async ({ params }) => orderNow(find(params.id)));
  app.get<OfOrder>('/olo/orders/:id/deliverystatus', async ({ params }) => ({
    deliveries: deliveriesOf(find(params.id)),
  }));

  app.post<OfOrder & { Body: { handoffmode?: string } }>(
    '/olo/orders/byid/:id/manualfire',
    async ({ params, body: { handoffmode } }) => {
      const placed = find(params.id);
      // Calls `orderNow` only when an answer is made, so a release set just before is included. A
      // message means failure, but it is returned in a normal response instead of thrown.
      const answer = (message: string | null) => ({ order: orderNow(placed), success: !message, message });
      if (placed.canceledAt !== null) return answer('This order was cancelled.');
      if (placed.order.products.some((line) => faultsOf(line).noRelease)) return answer('The kitchen does not answer.');
      // Repeating the request, or sending it once the order has started, still succeeds but
      // changes nothing. The handoff mode can therefore change only together with the first
      // release.
      if (placed.releasedAt === null && !isStarted(placed)) {
        placed.releasedAt = clock.now().getTime();
        if (handoffmode) placed.order.deliverymode = handoffmode;
      }
      return answer(null);
    },
  );

  app.post<OfOrder>('/olo/orders/:id/arrival', async ({ params }) => {
    const placed = find(params.id);
    const { status } = orderNow(placed);
    const isOver = status === 'Completed' || status === 'Canceled';
    if (isOver || placed.order.products.some((line) => faultsOf(line).noArrival)) {
      throw Refusal.ordering(202, 'This order cannot be announced any more.');
    }
    if (isForLater(placed)) throw Refusal.ordering(202, 'This order is not for today.');
    // Keeps the time of the first announcement, while `arrivals` counts them all: after two
    // requests it has grown by 2, and `arrivedAt` is still the first time.
    placed.arrivedAt ??= clock.now().getTime();
    placed.arrivals++;
    return orderNow(placed);
  });

  // Asks `orderNow` at the moment of the request, because an order can stop being editable as time
  // passes.
  const requireChangeable = (placed: PlacedOrder) => {
    if (!orderNow(placed).iseditable || placed.order.products.some((line) => faultsOf(line).noCancel)) {
      throw Refusal.ordering(202, 'This order cannot be changed any more.');
    }
  };
  app.post<OfOrder>('/olo/orders/:id/cancel', async ({ params }) => {
    const placed = find(params.id);
    requireChangeable(placed);
    cancelOrder(platform.state, placed);
    return orderNow(placed);
  });
  // Copies the order's basket into a new one, which remembers in `replaces` the order it stands
  // for. The order itself isn't cancelled or changed here.
  app.post<OfOrder>('/olo/orders/:id/edit', async (request) => {
    const placed = find(request.params.id);
    requireChangeable(placed);
    const { state } = platform;
    const before = state.baskets.get(placed.basketId);
    const basket = createBasket(state, placed.order.vendorid, memberOf(state, request)?.id ?? null);
    // If the old basket is gone, the new one is its own source and keeps its initial values.
    const { deliverymode, deliveryaddress, timemode, timewanted, tip, customvalues, lines } = before ?? basket;
    Object.assign(basket, { deliverymode, deliveryaddress, timemode, timewanted, tip, customvalues });
    // New ids keep the copied lines distinct from those of the old basket.
    basket.lines = lines.map((line) => ({ ...line, id: nextId(state) }));
    basket.replaces = placed.order.id;
    return basketOf(basket);
  });

  // `String(optin)` accepts both `true` and "true"; a missing value counts as no.
  app.post<OfOrder & { Body: { password?: string; optin?: boolean | string } }>(
    '/olo/orders/:id/createuser',
    async ({ params, body: { password = '', optin } }) =>
      profileAnswer(platform.state, signUpFrom(platform.state, find(params.id), password, String(optin) === 'true')),
  );
}

/** Creates a member from an order's contact data, and assigns the order to them. */
function signUpFrom(state: State, placed: PlacedOrder, password: string, emailOptIn: boolean): Member {
  const { firstname, lastname, emailaddress, contactnumber } = placed.contact;
  const email = emailaddress.trim().toLowerCase();
  // An order that already has a member, a blank email and a known email all get the same refusal.
  // These checks and the one for the password come before `welcomeMember`, so a refusal leaves no
  // member behind.
  if (placed.memberId || !email || memberByEmail(state, email)) {
    throw Refusal.identity({ error: 'An account with the given email already exists.' });
  }
  if (!password) throw Refusal.identity({ errors: { password: ['is missing'] } });
  const member = welcomeMember(state, { email, password, confirmed: true });
  const phone = tenDigits(contactnumber);
  Object.assign(member.profile, { firstName: firstname, lastName: lastname, phone, emailOptIn });
  // Set before `recordPlacedOrder`, which receives only the state and the order and so can learn
  // the member only from there. An order that is already settled isn't recorded.
  placed.memberId = member.id;
  if (!placed.settled) recordPlacedOrder(state, placed);
  return member;
}

const isStarted = (placed: PlacedOrder) => ['In Progress', 'Completed'].includes(orderNow(placed).status);
