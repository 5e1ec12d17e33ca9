import { setTimeout as sleep } from 'node:timers/promises';

import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

import { Refusal } from '../ground/errors';
import type { FailureRule, Platform } from '../ground/state';

/** By how many milliseconds each response is late, to find what moves on a page when it arrives. */
const LATENCY = Number(process.env['LATENCY'] ?? 0);

/** Reads a rule such as `on=validate&num=206&times=2`. */
export function failureRule(query: URLSearchParams): FailureRule {
  const number = (name: string) => (query.has(name) ? Number(query.get(name)) || 0 : undefined);
  const drop = query.get('drop');
  return {
    on: query.get('on') ?? '',
    num: number('num'),
    status: number('status'),
    message: query.get('message') ?? undefined,
    body: query.get('body') ?? undefined,
    delay: number('delay'),
    drop: drop === 'before' || drop === 'after' ? drop : undefined,
    challenge: query.has('challenge') || undefined,
    times: number('times') ?? 1,
  };
}

/** Applies the failure rules to matching requests. The headers `x-demo-fail` and `x-demo-delay` replace them. */
export function failOnRequest(app: FastifyInstance, platform: Platform) {
  const dropped = new WeakSet<FastifyRequest>();
  app.addHook('preHandler', async (request, reply) => {
    if (LATENCY && !request.url.startsWith('/demo/')) await sleep(LATENCY);
    const rule = ruleInHeaders(request) ?? takeRule(platform.state.failures, request);
    if (!rule) return;
    if (rule.delay) await sleep(rule.delay);
    if (rule.drop === 'before') return dropConnection(reply);
    if (rule.drop === 'after') dropped.add(request);
    return answerWithFailure(rule, reply);
  });
  app.addHook('onSend', async (request, reply, payload) => {
    if (dropped.has(request)) dropConnection(reply);
    return payload;
  });
}

/** Closes the connection without a response. */
export function dropConnection(reply: FastifyReply) {
  reply.hijack();
  reply.raw.destroy();
  return reply;
}

function ruleInHeaders({ headers }: FastifyRequest): FailureRule | undefined {
  const [fail, delay] = [headers['x-demo-fail'], headers['x-demo-delay']].map((value) => value?.toString());
  if (fail === undefined && delay === undefined) return undefined;
  const rule = failureRule(new URLSearchParams(fail));
  return delay === undefined ? rule : { ...rule, delay: Number(delay) || 0 };
}

function takeRule(rules: FailureRule[], request: FastifyRequest) {
  if (request.url.startsWith('/demo/')) return undefined;
  const names = [request.originalUrl, request.url].map((url) => `${request.method} ${url}`);
  const index = rules.findIndex((rule) => names.some((name) => name.includes(rule.on)));
  const rule = rules[index];
  // A rule with `times` 0 stays until the reset.
  if (rule?.times && --rule.times === 0) rules.splice(index, 1);
  return rule;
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
