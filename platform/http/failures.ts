import type { OutgoingHttpHeaders } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';

import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

import { Refusal } from '../ground/errors';
import type { FailureRule, Platform } from '../ground/state';

/** By how many milliseconds each response is late, to find what moves on a page when it arrives. */
const LATENCY = Number(process.env['LATENCY'] ?? 0);

const DROPS = ['before', 'after', 'repeat'] as const;

/** Reads a rule such as `on=validate&num=206&times=2`. */
export function failureRule(query: URLSearchParams): FailureRule {
  const number = (name: string) => (query.has(name) ? Number(query.get(name)) || 0 : undefined);
  return {
    on: query.get('on') ?? '',
    num: number('num'),
    status: number('status'),
    message: query.get('message') ?? undefined,
    body: query.get('body') ?? undefined,
    delay: number('delay'),
    drop: DROPS.find((drop) => drop === query.get('drop')),
    challenge: query.has('challenge') || undefined,
    times: number('times') ?? 1,
  };
}

/**
 * Applies the failure rules to matching requests. The headers `x-demo-fail` and `x-demo-delay` replace them, but not for
 * `repeat`, because the repeated request has the same headers.
 */
export function failOnRequest(app: FastifyInstance, platform: Platform) {
  const dropped = new WeakMap<FastifyRequest, FailureRule['drop']>();
  app.addHook('preHandler', async (request, reply) => {
    if (LATENCY && !request.url.startsWith('/demo/')) await sleep(LATENCY);
    const rule = ruleInHeaders(request) ?? findRule(platform.state.failures, request);
    if (!rule) return;
    // Browsers repeat a request only if its connection has had a response before. The redirect is this response.
    if (rule.drop === 'repeat' && !request.socket.bytesWritten) return reply.redirect(request.originalUrl, 307);
    countUse(platform.state.failures, rule);
    if (rule.delay) await sleep(rule.delay);
    if (rule.drop === 'before') return loseResponse(reply);
    dropped.set(request, rule.drop);
    return answerWithFailure(rule, reply);
  });
  app.addHook('onSend', (request, reply, payload, done) => {
    const drop = dropped.get(request);
    if (drop === 'after') loseResponse(reply);
    else if (drop === 'repeat') reply.hijack().raw.destroy();
    else done(null, payload);
  });
}

/** Sends the headers, then closes the connection. Without headers, the browser would send the request again. */
export function loseResponse(reply: FastifyReply) {
  const { raw } = reply.hijack().header('content-length', 1);
  raw.writeHead(200, reply.getHeaders() as OutgoingHttpHeaders).flushHeaders();
  raw.socket?.destroySoon();
  return reply;
}

function ruleInHeaders({ headers }: FastifyRequest): FailureRule | undefined {
  const [fail, delay] = [headers['x-demo-fail'], headers['x-demo-delay']].map((value) => value?.toString());
  if (fail === undefined && delay === undefined) return undefined;
  const rule = failureRule(new URLSearchParams(fail));
  return delay === undefined ? rule : { ...rule, delay: Number(delay) || 0 };
}

function findRule(rules: FailureRule[], request: FastifyRequest) {
  if (request.url.startsWith('/demo/')) return undefined;
  const names = [request.originalUrl, request.url].map((url) => `${request.method} ${url}`);
  return rules.find(({ on }) => names.some((name) => name.includes(on)));
}

/** Removes the rule after its last use. A rule with `times` 0 stays until the reset. */
function countUse(rules: FailureRule[], rule: FailureRule) {
  if (rule.times && --rule.times === 0 && rules.includes(rule)) rules.splice(rules.indexOf(rule), 1);
}

function answerWithFailure({ num, status, message, body, challenge }: FailureRule, reply: FastifyReply) {
  if (challenge) return reply.code(403).header('cf-mitigated', 'challenge').send({});
  if (body !== undefined) {
    return reply
      .code(status ?? 400)
      .header('content-type', 'application/json')
      .send(body);
  }
  if (num || status || message) throw Refusal.ordering(num ?? 202, message, status);
  return undefined;
}
