/*
 * Connects the HTTP paths for baskets with the functions that read and change them. Changes to an
 * existing basket go through `route`, which opens the basket, runs the action, stamps `changedAt`
 * and sends the answer. Plain reads open the basket without stamping it. Paths that create a
 * basket are registered directly, since there is no id to open yet. A thrown `Refusal` leaves the
 * handler at once, so no stamp is made.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';

import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { OpenBasket, Platform } from '../ground/state';
import { memberOf, requireMember } from '../http/caller';
import * as change from './basket-changes';
import { addLines, changeLines, removeLine, reorder, transfer, type LineBody } from './basket-lines';
import { basketOf, createBasket, openBasket, rewardsFor } from './baskets';
import { refusalOf } from './checks';

interface Asked {
  // Each path has another body.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  body: any;
  /**
   * Union of the parameters of all paths; a request has only those that its own path names.
   */
  params: { id: string; line: string; reward: string; field: string };
}

type Action = (basket: OpenBasket, asked: Asked) => unknown;

export function basketRoutes(app: FastifyInstance, platform: Platform) {
  // Runs for every request, so that an ordered, expired or foreign basket is refused before any
  // action touches it.
  const open = (request: FastifyRequest) =>
    openBasket(platform.state, (request.params as Asked['params']).id, memberOf(platform.state, request));

  /** Registers a route for a basket. It returns the basket, unless `act` returns something else. */
  const route = (method: 'PUT' | 'POST' | 'DELETE', path: string, act: Action) =>
    app.route({
      method,
      url: `/olo/baskets/:id/${path}`,
      handler: async (request) => {
        const basket = open(request);
        const answer = act(basket, request as unknown as Asked);
        // A guest basket's lifetime counts from here. Reached only if the action did not throw;
        // refused lines that come back as `errors` still renew it.
        basket.changedAt = clock.now().getTime();
        // `??` replaces only `undefined` and `null`, so the empty object from `referrals` is sent
        // as it is.
        return answer ?? basketOf(basket);
      },
    });

  app.post<{ Body: { vendorid?: number } }>('/olo/baskets/create', async (request) => {
    const member = memberOf(platform.state, request);
    return basketOf(createBasket(platform.state, Number(request.body.vendorid), member?.id ?? null));
  });
  app.get('/olo/baskets/:id', async (request) => basketOf(open(request)));

  route('POST', 'products/batch', (basket, { body }) =>
    lineAnswer(basket, addLines(platform.state, basket, linesIn(body))),
  );
  route('PUT', 'products/batch', (basket, { body }) => lineAnswer(basket, changeLines(basket, linesIn(body))));
  route('DELETE', 'products/:line', (basket, { params }) => {
    const errors = removeLine(basket, Number(params.line));
    // Puts `errors` among the basket's own fields, whereas `lineAnswer` wraps the basket.
    // `undefined` makes `route` send the plain basket.
    return errors.length ? { ...basketOf(basket), errors } : undefined;
  });

  route('PUT', 'deliverymode', (basket, { body }) => change.setMode(basket, String(body.deliverymode)));
  // The path decides the mode, so saving an address also switches the basket to `delivery` or
  // `dispatch`.
  route('PUT', 'deliveryaddress', (basket, { body }) => change.setAddress(basket, 'delivery', body));
  route('PUT', 'dispatchaddress', (basket, { body }) => change.setAddress(basket, 'dispatch', body));
  route('PUT', 'timewanted', (basket, { body }) => change.setTime(basket, body));
  route('DELETE', 'timewanted', (basket) => change.clearTime(basket));
  // A missing value is saved as empty text, since `null` would make `setField` remove the entry.
  route('PUT', 'customfields', (basket, { body }) => change.setField(basket, body.id, String(body.value ?? '')));
  route('DELETE', 'customfields/:field', (basket, { params }) => change.setField(basket, Number(params.field), null));
  route('PUT', 'tip', (basket, { body }) => change.setTip(basket, Number(body.amount)));
  route('PUT', 'coupon', (basket, { body }) => change.setCoupon(basket, String(body.couponcode ?? '')));
  route('DELETE', 'coupon', (basket) => {
    basket.couponcode = null;
  });

  // Worked out on each call, because the member may have used a reward since the last one.
  const rewards = (basket: OpenBasket) => rewardsFor(platform.state, basket);
  const schemes = (basket: OpenBasket) => {
    const membership = { membershipnumber: basket.memberId, rewards: rewards(basket) };
    return { schemes: basket.memberId ? [{ id: 1, membership }] : [] };
  };
  // Accepts one reference or a list: "a" becomes ["a"], and ["a", "a"] stays as it is.
  route('PUT', 'loyaltyrewards/byref', (basket, { body }) =>
    change.applyReward(basket, rewards(basket), [body.references].flat().map(String)),
  );
  route('DELETE', 'loyaltyrewards/:reward', (basket, { params }) => {
    // An id other than the applied reward's changes nothing, and the basket is still returned.
    if (String(basket.reward?.rewardid) === params.reward) basket.reward = null;
  });
  app.get('/olo/baskets/:id/loyaltyrewards/qualifying', async (request) => ({ rewards: rewards(open(request)) }));
  app.get('/olo/baskets/:id/loyaltyschemes', async (request) => schemes(open(request)));
  route('POST', 'loyaltyschemes', schemes);

  route('PUT', 'referrals', (_basket, { body }) =>
    String(body.referrals?.[0]?.token ?? '').startsWith('old') ? { code: 14 } : {},
  );
  route('POST', 'validate', (basket) => {
    const refusal = refusalOf(platform.state, basket);
    if (refusal) throw refusal;
  });
  route('POST', 'transfer', (basket, { body }) => {
    // Must run before `basketOf`, which computes prices and fees for the basket's current
    // restaurant.
    const itemsnottransferred = transfer(basket, Number(body.vendorid));
    return { basket: basketOf(basket), itemsnottransferred };
  });

  reorderRoutes(app, platform);
}

/** Creates baskets from an earlier order or a favourite. */
function reorderRoutes(app: FastifyInstance, platform: Platform) {
  app.post<{ Body: { id: string; ignoreunavailableproducts?: boolean } }>(
    '/olo/baskets/createfromorder',
    async (request) => {
      const placed = platform.state.orders.get(String(request.body.id));
      if (!placed) throw Refusal.notFound('There is no such order.');
      const member = memberOf(platform.state, request);
      const { vendorid } = placed.order;
      // Reads the map directly, because `openBasket` refuses a submitted basket. If the basket is
      // gone, the list is empty and so is the new basket.
      const lines = platform.state.baskets.get(placed.basketId)?.lines ?? [];
      const skipUnavailable = request.body.ignoreunavailableproducts;
      return basketOf(reorder(platform.state, { vendorid, lines, member, skipUnavailable }));
    },
  );
  app.post<{ Body: { faveid: number; ignoreunavailableproducts?: boolean } }>(
    '/olo/baskets/createfromfave',
    async (request) => {
      const member = requireMember(platform.state, request);
      const fave = member.faves.find(({ id }) => id === Number(request.body.faveid));
      if (!fave) throw Refusal.notFound('There is no such favourite.');
      // A favourite carries its own lines, so no earlier basket is needed.
      const { vendorid, lines } = fave;
      const skipUnavailable = request.body.ignoreunavailableproducts;
      return basketOf(reorder(platform.state, { vendorid, lines, member, skipUnavailable }));
    },
  );
}

/** Refused lines don't fail the request. Their messages are returned beside the basket. */
const lineAnswer = (basket: OpenBasket, errors: { message: string }[]) => ({ basket: basketOf(basket), errors });

function linesIn(body: { products?: LineBody[] }) {
  if (!Array.isArray(body.products)) throw Refusal.ordering(202, 'The list of products is missing.');
  return body.products;
}
