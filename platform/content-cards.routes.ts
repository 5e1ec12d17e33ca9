/*
 * Answers the two requests of the messaging SDK, turning the sample rows into its card records.
 * Every sync is a full one and depends only on the user id in the request.
 */
import type { FastifyInstance } from 'fastify';

import { CONTENT_CARDS, type ContentCardRow } from './content-cards.data';
import { clock } from './ground/clock';
import { rootOf } from './http/caller';

const seconds = () => Math.floor(clock.now().getTime() / 1000);

/** Simulates the messaging service. Its SDK first calls `data`, whose response enables content cards. */
export function contentCardRoutes(app: FastifyInstance) {
  app.post('/stub/cards/data/', async () => ({ config: { time: seconds(), content_cards: { enabled: true } } }));

  // Rows for another member are skipped, but `index` still counts them, so a card has the same id
  // for everyone.
  app.post<{ Body: { user_id?: string } }>('/stub/cards/content_cards/sync', async (request) => ({
    full_sync: true,
    last_full_sync_at: seconds(),
    last_card_updated_at: seconds(),
    cards: CONTENT_CARDS.flatMap((row, index) =>
      row.member && row.member !== request.body.user_id ? [] : cardRecord(row, index, rootOf(request)),
    ),
  }));
}

/** Uses the short field names of the service's SDK. */
function cardRecord(
  { kind, image, imageText, title, description, ...row }: ContentCardRow,
  index: number,
  root: string,
) {
  const { location, display, link, priority } = row;
  // `ca` falls by 1 from card to card, so sorting by it in descending order keeps the order of the
  // rows. `priority` is sent as text, and left out if the row has none.
  return {
    id: `card-${index + 1}`,
    tp: kind,
    tt: title,
    ds: description,
    i: `${root}/stub/images/${image}`,
    image_alt: imageText,
    ca: 1_735_689_600 - index,
    ea: -1,
    e: { location, display, link, ...(priority && { priority: String(priority) }) },
  };
}
