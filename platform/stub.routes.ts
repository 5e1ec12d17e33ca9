import { randomUUID } from 'node:crypto';
import { fileURLToPath } from 'node:url';

import files from '@fastify/static';
import type { FastifyInstance } from 'fastify';

import { clock } from './ground/clock';
import type { Platform } from './ground/state';
import { MAP_STYLE } from './stores/map-style';

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** Local replacements for files that the app loads from other hosts in production. */
const FOLDERS = {
  '/stub/images/': folder('./images/'),
  '/stub/maplibre/': fileURLToPath(new URL('.', import.meta.resolve('maplibre-gl'))),
  '/stub/': folder('./stub/'),
};

export function stubRoutes(app: FastifyInstance, platform: Platform) {
  for (const [prefix, root] of Object.entries(FOLDERS)) {
    // The plugin may add `sendFile` to replies only once, so a single registration does it. The
    // stylesheet route uses it with another folder.
    app.register(files, { root, prefix, decorateReply: prefix === '/stub/' });
  }
  app.get('/stub/map.css', async (_request, reply) => reply.sendFile('maplibre-gl.css', FOLDERS['/stub/maplibre/']));
  app.get('/stub/map-style.json', async () => MAP_STYLE);

  app.post<{ Body: { cardnumber?: string; cvv?: string } }>('/stub/card-fields/tokens', async ({ body }) => {
    const transactionId = randomUUID();
    const { cardnumber = '', cvv = '' } = body;
    platform.state.cards.set(transactionId, { cardnumber, cvv, at: clock.now().getTime() });
    return { transactionId };
  });

  // Without `zips` everyone qualifies for loyalty; "45402,43215" limits it to these two codes. The
  // program is JSON inside a text value, so readers must parse it separately.
  app.get<{ Querystring: { forced?: string; optional?: string; zips?: string } }>(
    '/stub/remote-config.json',
    async ({ query: { forced = '1.0.0', optional = '1.0.0', zips } }) => ({
      updated_terms_date: '1735689600000',
      prod_forced_update: forced,
      prod_optional_update: optional,
      enable_loyalty_program: JSON.stringify({
        allow_all: zips === undefined,
        qualifying_zip_codes: zips?.split(',') ?? [],
      }),
    }),
  );
}
