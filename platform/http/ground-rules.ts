import type { IncomingMessage } from 'node:http';

import type { FastifyError, FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';

const LISTS = 'recentorders|faves|favelocations|savedproducts|userdeliveryaddresses|billingaccounts|qualifyingrewards';

/** Maps the paths of older builds to present ones. Each line applies to the result of the line before. */
const OLDER_PATHS: [RegExp, string][] = [
  [/^\/api\/restaurants\/([^/]+\/(?:menu|calendars|disclaimers))\b/, '/api/olo/restaurants/$1'],
  [/^\/api\/restaurants\//, '/api/stores/'],
  [/^\/api\/(baskets|orders|products|billingschemes|apple-pay|reviews|migration)(?=[/?]|$)/, '/api/olo/$1'],
  [new RegExp(`^/api/users/((?:[^/]+/)?(?:${LISTS}))(?=[/?]|$)`), '/api/olo/users/$1'],
  [/^\/api\/punchhv2\/(rewards?)(?=[/?]|$)/, '/api/punchh/$1'],
  [/^\/api\/punchhv2\/(offers|coupons)(?=[/?]|$)/, '/api/punchh/api2/mobile/$1'],
  [/^\/api\/punchhv2\/balance(?=[/?]|$)/, '/api/punchh/api2/mobile/users/balance'],
  [/^\/api\/punchhv2\/history(?=[/?]|$)/, '/api/punchh/api2/mobile/users/account_history'],
  [/^\/api\/punchhv2\/barcode(?=[/?]|$)/, '/api/punchh/api2/mobile/checkins/barcode'],
  // Removes a token from the path without using it.
  [new RegExp(`^/api/olo/users/[^/]+/(${LISTS})(?=[/?]|$)`), '/api/olo/users/$1'],
];

/** Converts an older build's path. A token in the query is used if there is no `Authorization` header. */
export function toCurrentPath(request: IncomingMessage) {
  const url = request.url ?? '/';
  const query = new URLSearchParams(url.split('?')[1]);
  const token = query.get('authtoken') ?? query.get('authToken');
  if (token) request.headers.authorization ??= `Bearer ${token}`;
  return OLDER_PATHS.reduce((path, [older, newer]) => path.replace(older, newer), url);
}

/** Reads a body as JSON, whatever its content type is. */
function readJson(body: string) {
  if (!body.trim()) return {};
  try {
    return JSON.parse(body);
  } catch {
    throw Refusal.ordering(202, 'The body of the request is not valid JSON.');
  }
}

export function setUpRequests(app: FastifyInstance, read: (body: string) => unknown = readJson) {
  app.removeAllContentTypeParsers();
  app.addContentTypeParser('*', { parseAs: 'string' }, async (_request: FastifyRequest, body: string) => read(body));
  app.addHook('onRequest', async (request, reply) => {
    allowOtherOrigins(request, reply);
    // The app reads the platform's time from this header. Its files need the real time, because browsers use it to cache
    // them.
    if (request.url.startsWith('/api/')) reply.header('date', clock.now().toUTCString());
    if (request.method === 'OPTIONS') return reply.code(204).send();
    if (request.method === 'HEAD') return reply.code(200).send();
  });
  app.addHook('preValidation', async (request) => {
    request.body ??= {};
  });
  app.setErrorHandler((error: FastifyError | Refusal, request, reply) => {
    const refusal = error instanceof Refusal ? error : refusalFor(error, request);
    return reply
      .code(refusal.status)
      .header('content-type', 'application/json; charset=utf-8')
      .send(JSON.stringify(refusal.body));
  });
}

function allowOtherOrigins({ headers, method }: FastifyRequest, reply: FastifyReply) {
  if (!headers.origin) return;
  reply.headers({
    'access-control-allow-origin': headers.origin,
    'access-control-allow-credentials': 'true',
    'access-control-expose-headers': 'cf-mitigated, date',
    vary: 'Origin',
  });
  if (method !== 'OPTIONS') return;
  reply.headers({
    'access-control-allow-methods': 'GET, HEAD, POST, PUT, DELETE, OPTIONS',
    'access-control-allow-headers': headers['access-control-request-headers'] ?? '',
    'access-control-max-age': '600',
  });
}

/** An error below 500 comes from the web framework and is the caller's fault. All others are bugs, so log them. */
function refusalFor(error: FastifyError, request: FastifyRequest) {
  if (error.statusCode && error.statusCode < 500) return Refusal.ordering(202, error.message, error.statusCode);
  console.error(`${request.method} ${request.url}`, error);
  return Refusal.ordering(860);
}
