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
  // The bodies differ from path to path; each action reads what it knows.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  body: any;
  params: { id: string; line: string; reward: string; field: string };
}

type Change = (basket: OpenBasket, asked: Asked) => unknown;

export function basketRoutes(app: FastifyInstance, platform: Platform) {
  const open = (request: FastifyRequest) =>
    openBasket(platform.state, (request.params as Asked['params']).id, memberOf(platform.state, request));

  /** Most requests change the basket and answer it whole. */
  const changes = (method: 'PUT' | 'POST' | 'DELETE', path: string, act: Change) =>
    app.route({
      method,
      url: `/olo/baskets/:id/${path}`,
      handler: async (request) => {
        const basket = open(request);
        const answer = act(basket, request as unknown as Asked);
        basket.changedAt = clock.now().getTime();
        return answer ?? basketOf(basket);
      },
    });

  app.post<{ Body: { vendorid?: number } }>('/olo/baskets/create', async (request) => {
    const member = memberOf(platform.state, request);
    return basketOf(createBasket(platform.state, Number(request.body.vendorid), member?.id ?? null));
  });
  app.get('/olo/baskets/:id', async (request) => basketOf(open(request)));

  changes('POST', 'products/batch', (basket, { body }) =>
    lineAnswer(basket, addLines(platform.state, basket, linesIn(body))),
  );
  changes('PUT', 'products/batch', (basket, { body }) => lineAnswer(basket, changeLines(basket, linesIn(body))));
  changes('DELETE', 'products/:line', (basket, { params }) => {
    const errors = removeLine(basket, Number(params.line));
    return errors.length ? { ...basketOf(basket), errors } : undefined;
  });

  changes('PUT', 'deliverymode', (basket, { body }) => change.setMode(basket, String(body.deliverymode)));
  changes('PUT', 'deliveryaddress', (basket, { body }) => change.setAddress(basket, 'delivery', body));
  changes('PUT', 'dispatchaddress', (basket, { body }) => change.setAddress(basket, 'dispatch', body));
  changes('PUT', 'timewanted', (basket, { body }) => change.setTime(basket, body));
  changes('DELETE', 'timewanted', (basket) => change.clearTime(basket));
  changes('PUT', 'customfields', (basket, { body }) => change.setField(basket, body.id, String(body.value ?? '')));
  changes('DELETE', 'customfields/:field', (basket, { params }) => change.setField(basket, Number(params.field), null));
  changes('PUT', 'tip', (basket, { body }) => change.setTip(basket, Number(body.amount)));
  changes('PUT', 'coupon', (basket, { body }) => change.setCoupon(basket, String(body.couponcode ?? '')));
  changes('DELETE', 'coupon', (basket) => {
    basket.couponcode = null;
  });

  const rewards = (basket: OpenBasket) => rewardsFor(platform.state, basket);
  const schemes = (basket: OpenBasket) => {
    const membership = { membershipnumber: basket.memberId, rewards: rewards(basket) };
    return { schemes: basket.memberId ? [{ id: 1, membership }] : [] };
  };
  changes('PUT', 'loyaltyrewards/byref', (basket, { body }) =>
    change.applyReward(basket, rewards(basket), [body.references].flat().map(String)),
  );
  changes('DELETE', 'loyaltyrewards/:reward', (basket, { params }) => {
    if (String(basket.reward?.rewardid) === params.reward) basket.reward = null;
  });
  app.get('/olo/baskets/:id/loyaltyrewards/qualifying', async (request) => ({ rewards: rewards(open(request)) }));
  app.get('/olo/baskets/:id/loyaltyschemes', async (request) => schemes(open(request)));
  changes('POST', 'loyaltyschemes', schemes);

  changes('PUT', 'referrals', (_basket, { body }) =>
    String(body.referrals?.[0]?.token ?? '').startsWith('old') ? { code: 14 } : {},
  );
  changes('POST', 'validate', (basket) => {
    const refusal = refusalOf(platform.state, basket);
    if (refusal) throw refusal;
  });
  changes('POST', 'transfer', (basket, { body }) => {
    const itemsnottransferred = transfer(basket, Number(body.vendorid));
    return { basket: basketOf(basket), itemsnottransferred };
  });

  reorderRoutes(app, platform);
}

/** A basket made of what was ordered or saved before. */
function reorderRoutes(app: FastifyInstance, platform: Platform) {
  app.post<{ Body: { id: string; ignoreunavailableproducts?: boolean } }>(
    '/olo/baskets/createfromorder',
    async (request) => {
      const placed = platform.state.orders.get(String(request.body.id));
      if (!placed) throw Refusal.notFound('There is no such order.');
      const member = memberOf(platform.state, request);
      const { vendorid, lines } = { ...placed.order, lines: platform.state.baskets.get(placed.basketId)?.lines ?? [] };
      return basketOf(reorder(platform.state, vendorid, lines, member, request.body.ignoreunavailableproducts));
    },
  );
  app.post<{ Body: { faveid: number; ignoreunavailableproducts?: boolean } }>(
    '/olo/baskets/createfromfave',
    async (request) => {
      const member = requireMember(platform.state, request);
      const fave = member.faves.find(({ id }) => id === Number(request.body.faveid));
      if (!fave) throw Refusal.notFound('There is no such favourite.');
      const { vendorid, lines } = fave;
      return basketOf(reorder(platform.state, vendorid, lines, member, request.body.ignoreunavailableproducts));
    },
  );
}

/** Refused lines are no failure of the request: they stand beside the basket. */
const lineAnswer = (basket: OpenBasket, errors: { message: string }[]) => ({ basket: basketOf(basket), errors });

function linesIn(body: { products?: LineBody[] }) {
  if (!Array.isArray(body.products)) throw Refusal.ordering(202, 'The list of products is missing.');
  return body.products;
}
