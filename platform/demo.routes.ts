/*
 * Lets a tester queue failures, reset the data, move the clock and look at orders and prints. All
 * of it works through GET requests, so a browser's address bar is enough.
 */
import type { FastifyInstance } from 'fastify';

import { clock } from './ground/clock';
import type { Platform } from './ground/state';
import { failureRule } from './http/failures';
import { orderNow } from './orders/orders';
import { copyAnn, sampleState } from './sample';

/** Tools to test the app with failures and at other times. */
export function demoRoutes(app: FastifyInstance, platform: Platform) {
  app.get('/demo/next', async (request) => {
    const query = new URLSearchParams(request.url.split('?')[1]);
    // Without parameters, the request only shows the queued failures.
    if (query.size) platform.state.failures.push(failureRule(query));
    return platform.state.failures;
  });

  app.get('/demo/reset', async () => {
    clock.reset();
    // Replaces the whole state object. Other code must read `platform.state` anew for each
    // request, since a kept reference would still point to the old data.
    platform.state = sampleState();
    return {};
  });

  app.get<{ Querystring: { now?: string; add?: string } }>('/demo/clock', async ({ query }) => {
    // An invalid date is ignored. `now` is applied before `add`, which is in seconds, so 18:00
    // with `add=60` gives 18:01.
    if (query.now && !Number.isNaN(Date.parse(query.now))) clock.set(new Date(query.now));
    if (query.add) clock.add(Number(query.add) || 0);
    return { now: clock.now().toISOString() };
  });

  app.get<{ Querystring: { all?: string } }>('/demo/orders', async ({ query }) =>
    [...platform.state.orders.values()]
      .filter(({ sample }) => !sample || query.all !== undefined)
      .map((placed) => {
        // The status is worked out for the present moment of the request, not copied from the
        // placed order.
        const { id, vendorid, total, status, arrivalstatus } = orderNow(placed);
        const { basketId: basketid, arrivals } = placed;
        const submissions = platform.state.baskets.get(basketid)?.submissions ?? 0;
        return { id, basketid, vendorid, total, status, submissions, arrivalstatus, arrivals };
      }),
  );

  app.get('/demo/ann', async () => copyAnn(platform.state));

  app.get('/demo/prints', async () => platform.state.prints);

  app.get('/demo/outside', async (_request, reply) =>
    reply.type('text/html').send('<!doctype html><title>Outside</title><p>This page stands outside the app.'),
  );
}
