import type { FastifyInstance } from 'fastify';

import { rootOf } from './caller';

/**
 * Turns paths such as "/stub/images/star.webp" in JSON responses into URLs, because only the request contains the
 * server's address.
 */
export function sendFullAddresses(app: FastifyInstance) {
  app.addHook('onSend', async (request, reply, payload) => {
    const isJson = String(reply.getHeader('content-type')).startsWith('application/json');
    return isJson && typeof payload === 'string'
      ? payload.replace(/"(?=\/(?:stub|demo)\/)/g, `"${rootOf(request)}`)
      : payload;
  });
}
