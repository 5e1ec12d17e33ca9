import type { FastifyInstance } from 'fastify';

import { rootOf } from './caller';

/**
 * The data names this server's own pictures and pages by path ("/stub/images/star.webp"), since only the request tells
 * under which name the caller knows the server. JSON answers get whole addresses here.
 */
export function fullAddresses(app: FastifyInstance) {
  app.addHook('onSend', async (request, reply, payload) => {
    const isJson = String(reply.getHeader('content-type')).startsWith('application/json');
    return isJson && typeof payload === 'string'
      ? payload.replace(/"(?=\/(?:stub|demo)\/)/g, `"${rootOf(request)}`)
      : payload;
  });
}
