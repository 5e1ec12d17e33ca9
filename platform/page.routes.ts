/*
 * Answers sign-in and person checks with plain HTML pages on which each link is one possible
 * result. The routes build the link addresses from the query, and a shared helper drops unsuitable
 * addresses and escapes the rest. Sign-in codes are put into the shared state when the page loads,
 * before a link is followed.
 */
import { randomUUID } from 'node:crypto';

import type { FastifyInstance, FastifyReply } from 'fastify';

import { clock, MINUTE } from './ground/clock';
import type { Platform } from './ground/state';

const CLEARANCE = new URLSearchParams({
  'user-agent': 'Demo',
  'extra-headers': '{"x-demo-clearance":"ok"}',
  demo_clearance: 'ok',
});

/** Pages that replace those of other services, mostly with links back to the app. */
export function pageRoutes(app: FastifyInstance, platform: Platform) {
  app.get<{ Querystring: { provider?: string; redirect_uri?: string; state?: string; basket?: string } }>(
    '/stub/signin',
    async ({ query: { provider = '', redirect_uri = '', state = '', basket } }, reply) => {
      // Registers a code that lasts five minutes. `email` is `null` for a new guest, who has no
      // known address yet.
      const code = (email: string | null) => {
        const text = randomUUID();
        const expiresAt = clock.now().getTime() + 5 * MINUTE;
        // The link carries just the code and `state`, so the provider and the basket have to be
        // remembered here.
        platform.state.signInCodes.set(text, { email, provider, basketId: basket ?? null, expiresAt });
        return { code: text, state };
      };
      // Each key is the text of a link, each value the parameters it adds to the return address.
      // The last entry adds none.
      const answers: Record<string, Record<string, string>> = {
        'Continue as Ann': code('ann@example.com'),
        'Continue as a new guest': code(null),
        'Already registered': {
          error: 'invalid_request',
          error_description: 'Already found an entry for username',
        },
        Refuse: { error: 'access_denied', error_description: 'The user refused' },
        'Come back with nothing': {},
      };
      // An address that can't be parsed becomes an empty text, which `page` filters out, so the
      // page then shows its title without links.
      const links = Object.entries(answers).map(([label, query]) => [label, withQuery(redirect_uri, query)]);
      return page(reply, `Sign in with ${provider}`, Object.fromEntries(links));
    },
  );

  app.get<{ Querystring: { url?: string } }>('/managed-challenge-redirect', async ({ query }, reply) => {
    const target = Buffer.from(query.url ?? '', 'base64').toString();
    // The clearance is added for this one path; other targets are linked unchanged.
    const isHello = URL.canParse(target) && new URL(target).pathname === '/hello';
    // `URLSearchParams` writes a space as "+", which a plain percent-decoder would leave as it is,
    // hence "%20". A real plus sign is already "%2B" and isn't affected.
    const back = isHello ? `${target}#${String(CLEARANCE).replaceAll('+', '%20')}` : target;
    return page(reply, 'Are you a person?', { Verify: back, Fail: '/cf_fail' });
  });
  for (const path of ['/security-challenge', '/security-js-challenge']) {
    app.get<{ Querystring: { originalUrl?: string } }>(path, async ({ query }, reply) =>
      page(reply, 'Are you a person?', { 'Go back': query.originalUrl ?? '/' }),
    );
  }
  app.get('/hello', async (_request, reply) => page(reply, 'Hello'));
  app.get('/cf_fail', async (_request, reply) => page(reply, 'That did not work'));
  app.get('/stub/device-data', async (_request, reply) => page(reply, ''));
}

function withQuery(address: string, query: Record<string, string>) {
  if (!URL.canParse(address)) return '';
  const url = new URL(address);
  // `set` replaces a parameter of the same name and keeps the others that the address already has.
  for (const [name, value] of Object.entries(query)) url.searchParams.set(name, value);
  return url.href;
}

/**
 * Double quotes are included because the result also goes into the `href` attribute.
 */
const escaped = (text: string) =>
  text.replace(/[&<>"]/g, (sign) => ({ '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' })[sign] ?? '');

/** Rejects script URLs, because the addresses come from the caller. */
const isAddress = (href: string) =>
  href.startsWith('/') || (URL.canParse(href) && !['javascript:', 'data:'].includes(new URL(href).protocol));

/**
 * A link whose address is refused disappears together with its label. The remaining labels and
 * addresses are escaped, as is the title.
 */
function page(reply: FastifyReply, title: string, links: Record<string, string> = {}) {
  const items = Object.entries(links)
    .filter(([, href]) => isAddress(href))
    .map(([label, href]) => `<p><a href="${escaped(href)}">${escaped(label)}</a></p>`);
  const head = '<!doctype html><html lang="en"><meta name="viewport" content="width=device-width">';
  return reply
    .type('text/html; charset=utf-8')
    .send(`${head}<title>${escaped(title)}</title><h1>${escaped(title)}</h1>${items.join('')}`);
}
