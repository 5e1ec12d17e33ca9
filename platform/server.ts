/*
 * Assembles the platform's web server and starts it when run from the command line. A request
 * first has its path rewritten, then passes the hooks for general rules, provoked failures and
 * slow products, and reaches its route after orders and codes have been brought up to date. All
 * routes work on one shared platform object, whose state lives in memory. If a folder with a built
 * app is given, the same server also delivers the app.
 */
import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';

import fastify, { type FastifyInstance } from 'fastify';

import { basketRoutes } from './baskets/basket.routes';
import { menuRoutes } from './baskets/menu.routes';
import { delaySlowProducts } from './baskets/test-kitchen';
import { contentCardRoutes } from './content-cards.routes';
import { contentRoutes, logRoutes } from './content.routes';
import { demoRoutes } from './demo.routes';
import { Refusal } from './ground/errors';
import type { Platform } from './ground/state';
import { serveAppFiles, openApp } from './http/app-files';
import { compress } from './http/compress';
import { failOnRequest } from './http/failures';
import { sendFullAddresses } from './http/full-addresses';
import { toCurrentPath, setUpRequests } from './http/ground-rules';
import { loyaltyRoutes, tillRoutes } from './members/loyalty.routes';
import { profileRoutes } from './members/profile.routes';
import { settleCodes } from './members/till-codes';
import { listRoutes } from './orders/list.routes';
import { orderRoutes } from './orders/order.routes';
import { settleOrders } from './orders/orders';
import { paymentRoutes } from './orders/payment.routes';
import { pageRoutes } from './page.routes';
import { startPrinterHub } from './printer-hub';
import { sampleState } from './sample';
import { placeRoutes, radarRoutes } from './stores/place.routes';
import { storeRoutes } from './stores/store.routes';
import { stubRoutes } from './stub.routes';

type Routes = (app: FastifyInstance, platform: Platform) => void;

const API_ROUTES: Routes[] = [
  storeRoutes,
  placeRoutes,
  menuRoutes,
  contentRoutes,
  basketRoutes,
  paymentRoutes,
  orderRoutes,
  listRoutes,
  profileRoutes,
  loyaltyRoutes,
];
/**
 * These routes are registered without the /api prefix.
 */
const ROOT_ROUTES: Routes[] = [demoRoutes, tillRoutes, logRoutes, pageRoutes, stubRoutes, contentCardRoutes];

/** Paths that never belong to a page of the app. */
const OWN_PATHS = /^\/(api|stub|demo|webhook|hello|managed-challenge-redirect)(?=[/?]|$)/;

interface ServerOptions {
  /** folder of a built app that is served beside the platform */
  appFolder?: string;
  /**
   * Passed in by start, so that the printer hub and the server work on the same state.
   */
  platform?: Platform;
}

const createPlatform = (): Platform => ({ state: sampleState() });

/** A small ordering platform for the app, with its data in memory. */
export function buildServer({ appFolder, platform = createPlatform() }: ServerOptions = {}): FastifyInstance {
  // Paths are rewritten before routing, so routes need to know just the current ones. Open
  // connections are closed by force, because a waiting browser could otherwise hold up close().
  const app = fastify({
    rewriteUrl: toCurrentPath,
    exposeHeadRoutes: false,
    forceCloseConnections: true,
    routerOptions: { ignoreTrailingSlash: true, ignoreDuplicateSlashes: true, maxParamLength: 1000 },
  });
  // The hooks are added before the routes are registered, and hooks of the same kind run in this
  // order.
  setUpRequests(app);
  sendFullAddresses(app);
  failOnRequest(app, platform);
  delaySlowProducts(app);
  if (appFolder) compress(app);
  // The state is read from the platform on each request, so a replaced state is used from the next
  // request on.
  app.addHook('preHandler', async () => {
    settleOrders(platform.state);
    settleCodes(platform.state);
  });

  app.register(async (api) => API_ROUTES.forEach((routes) => routes(api, platform)), { prefix: '/api' });
  app.register(async (stub) => radarRoutes(stub), { prefix: '/stub/radar' });
  ROOT_ROUTES.forEach((routes) => routes(app, platform));
  if (appFolder) serveAppFiles(app, appFolder);

  app.setNotFoundHandler((request, reply) => {
    // Unknown paths get the app's page just for GET requests outside the platform's own paths.
    // /api?x and /stub/x are refused, while /apiary belongs to the app.
    if (!appFolder || request.method !== 'GET' || OWN_PATHS.test(request.url)) throw Refusal.notFound();
    return openApp(reply, appFolder, request.url);
  });
  return app;
}

async function start() {
  const [appFolder] = process.argv.slice(2);
  // Checked before listening, so that a wrong folder stops the start with a clear message.
  if (appFolder && !existsSync(join(appFolder, 'index.html'))) {
    throw new Error(`There is no built app in "${appFolder}": its index.html is missing.`);
  }
  const platform = createPlatform();
  const app = buildServer({ appFolder, platform });
  // Port 0 means any free port.
  const address = await app.listen({ port: Number(process.env['PORT'] ?? 3000), host: 'localhost' });
  console.log(`The platform answers at http://localhost:${new URL(address).port}/api`);
  // Only kiosks need the printer, so a second server runs without it.
  startPrinterHub(platform).catch(() => console.log('There is no kiosk printer: its port is taken.'));
  // The listener runs once per signal, so a second Ctrl+C ends the process even if closing hangs.
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => app.close().then(() => process.exit()));
}

// True when this module is the program being run. Tests import buildServer without opening a port.
if (process.argv[1] && resolve(process.argv[1]) === fileURLToPath(import.meta.url)) {
  start().catch((error: Error) => {
    console.error(error.message);
    process.exitCode = 1;
  });
}
