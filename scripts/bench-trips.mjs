// How many answers, one after the other, a guest waits for: the machine's own speed doesn't count.
/* global window -- of the page that is measured */
import { setTimeout as pause } from 'node:timers/promises';
import { launchBrowser } from './bench-browser.mjs';

const QUIET = 150;
/** Some requests never end, and some ends are never told. */
const GIVE_UP = 3000;
/** Nobody waits for these. */
const PICTURE = /\.(webp|png|svg|woff2)(\?|$)/;
const CODE = /\.(js|css)(\?|$)/;
const FINDER = 'http://localhost:3000/';
const MENU = `${FINDER}location/main-street/menu/burgers`;
const searchField = (page) => page.getByLabel(/enter location address/);

/** First visits, a second one, and the taps of a whole order, each in round trips; and how many files of code they fetch. */
export async function roundTrips(port) {
  // Suggestions over the bag come as they like.
  const nothing = encodeURIComponent(JSON.stringify({ suggestedProducts: [] }));
  await fetch(`http://localhost:${port}/demo/next?on=/disruptive-cross-sell&status=200&times=0&body=${nothing}`);
  const browser = await launchBrowser(port);
  try {
    const guest = await newGuest(browser);
    const finder = await guest.open(FINDER, searchField);
    const files = guest.code();
    await finder.line.rest();
    await finder.page.close();
    const before = guest.code();
    const again = await guest.open(FINDER, searchField);
    const codeAgain = guest.code() - before;
    const order = await wholeOrder(again.page, again.line);
    const cards = (page) => page.locator('.product-card');
    const menu = await (await newGuest(browser)).open(MENU, cards);
    // The next order begins on the menu, and waits there for her return.
    const next = await guest.open(MENU, cards);
    await next.line.rest();
    await next.page.close();
    const withBag = await guest.open(FINDER, searchField);
    const trips = { finder: finder.trips, menu: menu.trips, again: again.trips, withBag: withBag.trips };
    return { files, codeAgain, order, ...trips };
  } finally {
    await browser.close();
  }
}

/** Somebody with a browser of her own, whose requests wait until the page has sent all that it can. */
async function newGuest(browser) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, reducedMotion: 'reduce' });
  /** What the browser keeps without asking again. */
  const kept = new Set();
  let code = 0;
  const open = async (address, target) => {
    const page = await context.newPage();
    const wire = await context.newCDPSession(page);
    const line = slowLine(page, wire, kept);
    wire.on('Network.responseReceived', ({ response: { url, headers, fromDiskCache } }) => {
      if (/immutable/.test(headers['cache-control'])) kept.add(url);
      if (CODE.test(url) && !fromDiskCache) code++;
    });
    await wire.send('Network.enable');
    await wire.send('Fetch.enable');
    const go = async () => void page.goto(address).catch(() => undefined);
    return { page, line, trips: await line.trips(go, () => target(page).first()) };
  };
  return { open, code: () => code };
}

/** A page whose document is still under way answers nothing. */
const soon = (answer) => Promise.race([answer.catch(() => undefined), pause(1000)]);

/** A line on which every trip lasts for ever, until there is nothing left to do but wait for it. */
function slowLine(page, wire, kept) {
  const held = new Map();
  const running = new Set();
  let latest = 0;
  const release = (requestId, networkId) => {
    running.add(networkId);
    wire.send('Fetch.continueRequest', { requestId }).catch(() => running.delete(networkId));
  };
  wire.on('Fetch.requestPaused', ({ requestId, networkId, request: { url } }) => {
    if (kept.has(url) || PICTURE.test(url)) return release(requestId, networkId);
    held.set(requestId, networkId);
    latest = performance.now();
  });
  for (const end of ['Finished', 'Failed']) {
    wire.on(`Network.loading${end}`, ({ requestId }) => {
      running.delete(requestId);
      latest = performance.now();
    });
  }
  /** Nothing under way, and the page has had time to make something of what came. */
  const isQuiet = async () => {
    if (running.size && performance.now() - latest < GIVE_UP) return false;
    if (performance.now() - latest < QUIET) return false;
    await soon(page.evaluate(() => new Promise((idle) => window.requestIdleCallback(idle))));
    return performance.now() - latest >= QUIET;
  };
  const next = () => {
    const waiting = [...held];
    held.clear();
    running.clear();
    for (const [request, network] of waiting) release(request, network);
    return waiting.length > 0;
  };

  /** How often somebody has to wait for an answer between the tap and the sight of what was wanted. */
  const trips = async (tap, target) => {
    await tap();
    const limit = performance.now() + 180_000;
    for (let count = 0; ;) {
      if (await soon(target().isVisible())) return count;
      if (performance.now() > limit) throw new Error(`This never came: ${target()}`);
      if (await isQuiet()) count += next() ? 1 : 0;
      else await pause();
    }
  };
  /** People read between two taps: everything comes. */
  const rest = async () => {
    for (let quiet = 0; quiet < 8; await pause(100)) quiet = (await isQuiet()) && !next() ? quiet + 1 : 0;
  };
  return { trips, rest };
}

async function wholeOrder(page, line) {
  const visible = (locator) => locator.filter({ visible: true }).first();
  const button = (name) => visible(page.getByRole('button', { name }));
  const steps = [
    [
      'a place',
      () => page.getByLabel(/enter location address/).fill('Dayton'),
      () => page.locator('app-custom-location-search').getByRole('listitem').getByRole('button').first(),
    ],
    [
      'its restaurants',
      () => page.locator('app-custom-location-search').getByRole('listitem').getByRole('button').first().click(),
      () => button('Start Order at Main Street'),
    ],
    ['the menu', () => button('Start Order at Main Street').click(), () => visible(page.locator('.product-card'))],
    [
      'a category',
      () => visible(page.getByRole('link', { name: 'Salads & Bowls', exact: true })).click(),
      () => button('Order Maple Harvest Salad'),
    ],
    [
      'a product',
      () => button('Order Maple Harvest Salad').click(),
      () => visible(page.getByText('Maple Vinaigrette', { exact: true })),
    ],
    [
      'into the bag',
      async () => {
        await visible(page.getByText('Maple Vinaigrette', { exact: true })).click();
        await button(/add to bag/i).click();
      },
      () => page.getByRole('link', { name: 'Navigate to bag' }).filter({ hasText: '1' }),
    ],
    [
      'the bag',
      () => page.getByRole('link', { name: 'Navigate to bag' }).click(),
      () => visible(page.getByText('Order Total')),
    ],
    ['the checkout', () => button('Checkout').click(), () => button('Place Order')],
    [
      'the order',
      async () => {
        await page.getByLabel(/first name/i).fill('Ann');
        await page.getByLabel(/last name/i).fill('Lee');
        await page.getByLabel(/^email/i).fill('guest@example.com');
        await page.getByLabel(/phone/i).fill('9375550100');
        await page.getByText('Pay In Store').click();
        await button('Place Order').click();
      },
      () => page.getByText('Thank you!'),
    ],
  ];
  const rows = [];
  for (const [name, tap, target] of steps) {
    await line.rest();
    rows.push({ name, trips: await line.trips(tap, target) });
  }
  return rows;
}
