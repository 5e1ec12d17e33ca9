/*
 * Serves fixed content, tipping options and countries, and gives empty answers to requests whose
 * results do not matter here. Nothing is stored, and reported errors only go to the console.
 */
import type { FastifyInstance } from 'fastify';

import { COUNTRIES, ENTRIES, OPTIONS, PAGE_IMAGES, TIPPING_OPTIONS } from './content.data';
import { rootOf } from './http/caller';

export function contentRoutes(app: FastifyInstance) {
  // An option with an image gets a description with the full URL of the file in a paragraph, which
  // replaces its own description. The `image` field itself is not sent.
  app.get('/content/type/MapleysOption/list', async (request) => ({
    content: OPTIONS.map(({ image, ...option }) => ({
      ...option,
      ...(image && { description: `<p>${rootOf(request)}/stub/images/${image}</p>` }),
    })),
  }));
  app.get('/content/type/MapleysContentImage/list', async () => ({
    content: PAGE_IMAGES.map(({ page, image }) => ({ page, image1Uri: `/stub/images/${image}` })),
  }));
  // Fastify prefers a fixed path to one with parameters, so the two lists above keep their answers
  // and any other type gets an empty list.
  app.get('/content/type/:type/list', async () => ({ content: [] }));
  // An unknown type or ref gives an empty list, not an error.
  app.get<{ Params: { type: string; ref: string } }>('/content/type/:type/ref/:ref', async ({ params }) => ({
    content: ENTRIES.filter(({ contentType, ref }) => contentType === params.type && ref === params.ref),
  }));

  for (const path of ['/tipping-options/default', '/:vendor/tipping-options']) {
    app.get(path, async () => ({ success: true, data: TIPPING_OPTIONS }));
  }
  app.get('/countries', async () => COUNTRIES);
  app.get('/:client/events/:id', async () => ({ results: [] }));
  for (const path of ['test', 'settings', 'quote']) app.get(`/:client/waitlist/:store/${path}`, async () => ({}));
  app.post('/:client/waitlist/:store/submit', async () => ({}));

  app.post('/olo/reviews/notify', async () => ({}));
  app.get('/olo/migration', async () => ({}));
}

/** Prints the errors that the app reports. */
export function logRoutes(app: FastifyInstance) {
  app.post<{ Body: { level?: string; message?: string; error?: unknown } }>('/webhook/log', async ({ body }) => {
    console.log(`[app ${body.level ?? 'info'}] ${body.message ?? ''}`, body.error ?? '');
    return {};
  });
}
