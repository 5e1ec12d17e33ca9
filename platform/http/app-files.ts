import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';

import files from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';

/** The build gives these a new name whenever they change. */
const HASHED = /-[\w-]{8}\.(js|css|woff2?)(\.br)?$/;
const YEAR = 365 * 24 * 3600;

/** Which file opens an address: they are one app, but begin with the shape of another page, and ask for its code. */
const DOCUMENTS: [RegExp, string][] = [
  [/^\/((order|location)\/?)?$/, 'index.html'],
  [/^\/location\/[^/]+\/menu(\/[^/]+)?\/?$/, 'menu.html'],
  [/^/, 'page.html'],
];

/**
 * Scripts come from files alone, so that no text can become one. Everything that the app asks for stands on this server; a
 * kiosk also talks to its printer.
 */
const POLICY = [
  "default-src 'self'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "worker-src 'self' blob:",
  "connect-src 'self' http://localhost:7000",
  "object-src 'none'",
  "base-uri 'self'",
].join('; ');

/** Serves a built app in the way that its real host should. */
export function appFiles(app: FastifyInstance, folder: string) {
  const root = resolve(folder);
  app.register(files, {
    root,
    index: false,
    decorateReply: false,
    cacheControl: false,
    // The build has packed them as tightly as can be.
    preCompressed: true,
    setHeaders: keep,
  });
  app.get('/', (request, reply) => openApp(reply, root, request.url));
}

/** The app itself finds out which page is meant. */
export function openApp(reply: FastifyReply, folder: string, url: string) {
  const [path] = url.split(/[?#]/);
  const [, name] = DOCUMENTS.find(([address]) => address.test(path))!;
  const root = resolve(folder);
  return reply
    .headers({ 'content-security-policy': POLICY, 'cache-control': 'no-cache' })
    .sendFile(existsSync(join(root, name)) ? name : 'index.html', root, { cacheControl: false });
}

/** Pictures have names that stay: asked again each time, they would show late, and never offline. */
function keep(reply: FastifyReply, path: string) {
  const isOwn = !path.includes('/assets/');
  if (isOwn && HASHED.test(path)) reply.header('cache-control', `public, max-age=${YEAR}, immutable`);
  else reply.header('cache-control', isOwn ? 'no-cache' : 'public, max-age=3600');
}
