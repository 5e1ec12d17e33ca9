import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';

import files from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';

/** The build renames these files whenever they change. */
const HASHED = /-[\w-]{8}\.(js|css|woff2?)(\.br)?$/;
const YEAR = 365 * 24 * 3600;

/** The document of each path. All start the same app. The first two also have the outline of their page. */
const DOCUMENTS: [RegExp, string][] = [
  [/^\/((order|location)\/?)?$/, 'index.html'],
  [/^\/location\/[^/]+\/menu(\/[^/]+)?\/?$/, 'menu.html'],
  [/^/, 'page.html'],
];

/**
 * Blocks inline scripts and those of other servers, so that injected text can't run. The hash allows the inline script of
 * a kiosk's document, see scripts/build.mjs. A kiosk also connects to its printer.
 */
const POLICY = [
  "default-src 'self'",
  "script-src 'self' 'sha256-zDTL5jjmEgO0ABiWpONxndnELjc4BnrUUGZNVLwqfLc='",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "worker-src 'self' blob:",
  "connect-src 'self' http://localhost:7000",
  "object-src 'none'",
  "base-uri 'self'",
].join('; ');

/** Serves a built app as a production host should. */
export function serveAppFiles(app: FastifyInstance, folder: string) {
  const root = resolve(folder);
  app.register(files, {
    root,
    index: false,
    decorateReply: false,
    cacheControl: false,
    // Serves the `.br` files of the build.
    preCompressed: true,
    setHeaders: setCacheHeader,
  });
  app.get('/', (request, reply) => openApp(reply, root, request.url));
}

/** Sends the app's HTML. Its router opens the page. */
export function openApp(reply: FastifyReply, folder: string, url: string) {
  const [path] = url.split(/[?#]/);
  const [, name] = DOCUMENTS.find(([address]) => address.test(path))!;
  const root = resolve(folder);
  return reply
    .headers({ 'content-security-policy': POLICY, 'cache-control': 'no-cache' })
    .sendFile(existsSync(join(root, name)) ? name : 'index.html', root, { cacheControl: false });
}

/** Caches the assets, mostly pictures, for an hour. With `no-cache` they would appear late, and never offline. */
function setCacheHeader(reply: FastifyReply, path: string) {
  const isOwn = !path.includes('/assets/');
  if (isOwn && HASHED.test(path)) reply.header('cache-control', `public, max-age=${YEAR}, immutable`);
  else reply.header('cache-control', isOwn ? 'no-cache' : 'public, max-age=3600');
}
