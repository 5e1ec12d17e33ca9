import { setTimeout as sleep } from 'node:timers/promises';

import type { FastifyInstance } from 'fastify';

import { Refusal } from '../ground/errors';
import { faultsOf } from './lines';

/** Delays requests about slow test products. Requests for missing options fail. */
export function delaySlowProducts(app: FastifyInstance) {
  app.addHook('preHandler', async ({ url, body }) => {
    if (!url.startsWith('/api/olo/')) return;
    // Finds product ids (seven digits) in the URL of the options, and in the lines of a basket.
    const productids = `${url} ${JSON.stringify(body ?? '')}`.match(/\b\d{7}\b/g)?.map(Number) ?? [];
    const all = productids.map((productid) => faultsOf({ productid }));
    const delay = Math.max(0, ...all.map(({ slow = 0 }) => slow));
    if (delay) await sleep(delay);
    if (url.includes('/modifiers') && all.some(({ noOptions }) => noOptions)) throw Refusal.ordering(860);
  });
}
