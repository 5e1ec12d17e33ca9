import type { FastifyInstance } from 'fastify';
import { afterEach, beforeEach, expect } from 'vitest';

import { clock } from './ground/clock';
import { buildServer } from './server';

/** Monday noon in Dayton. */
const NOON = new Date('2026-12-21T17:00:00Z');

let server: FastifyInstance;

/** The token that requests send by default; empty for a guest. */
export const session = { token: '' };
export const bearer = (token: string) => ({ authorization: `Bearer ${token}` });

/** Importing this file gives each test a new platform, at noon and without a signed-in member. */
beforeEach(() => {
  clock.set(NOON);
  server = buildServer();
  session.token = '';
});
afterEach(async () => {
  clock.reset();
  await server.close();
});

/** Also serves the platform at a URL, which it returns, because the requests below have no connection. */
export const listen = () => server.listen({ port: 0, host: 'localhost' });

type Headers = Record<string, string>;

export const ask = (path: string, headers?: Headers) => request('GET', path, { headers });

export const send = (
  method: 'POST' | 'PUT' | 'DELETE' | 'OPTIONS',
  path: string,
  payload?: object,
  headers?: Headers,
) => request(method, path, { payload, headers });

async function request(
  method: 'GET' | Parameters<typeof send>[0],
  path: string,
  { payload, headers }: { payload?: object; headers?: Headers },
) {
  const answer = await server.inject({
    method,
    url: path.startsWith('/demo/') ? path : `/api${path}`,
    payload,
    headers: { ...(session.token && bearer(session.token)), ...headers },
  });
  return { status: answer.statusCode, headers: answer.headers, body: answer.body && answer.json() };
}

/** Signs in, so that later requests are sent as this member. */
export async function signIn(email = 'ann@example.com', password = 'Demo1234!') {
  session.token = '';
  const answer = await send('POST', '/profiles/login', { email, password });
  session.token = answer.body.authToken?.token ?? '';
  return answer;
}

/** Creates a basket with these lines and returns its path. */
export async function basketWith(vendorid: number, ...products: object[]) {
  const { body } = await send('POST', '/olo/baskets/create', { vendorid });
  const path = `/olo/baskets/${body.id}`;
  const added = await send('POST', `${path}/products/batch`, { products });
  expect(added.body.errors).toEqual([]);
  return path;
}
