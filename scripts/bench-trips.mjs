// Counts the round trips that a guest waits for. The speed of the machine doesn't matter.
/* global window -- of the page that is measured */
import { setTimeout as pause } from 'node:timers/promises';
import { launchBrowser } from './bench-browser.mjs';

const QUIET = 150;
/** Milliseconds until open requests are ignored, because some never end. */
const REQUEST_TIMEOUT_MS = 3000;
/** Guests don't wait for pictures and fonts. */
const PICTURE = /\.(webp|png|svg|woff2)(\?|$)/;
const CODE = /\.(js|css)(\?|$)/;
const FINDER = 'http://localhost:3000/';
const MENU = `${FINDER}location/main-street/menu/burgers`;
/** The field of index.html, before the app has started. */
const earlyField = (page) => page.locator('#outline input');
const searchField = (page) => page.getByLabel(/enter location address/);

/** Returns the round trips of first and later visits and of a whole order, and how many code files they load. */
export async function countRoundTrips(port) {
  // Suggestions over the bag would change the count.
  const nothing = encodeURIComponent(JSON.stringify({ suggestedProducts: [] }));
  await fetch(`http://localhost:${port}/demo/next?on=/disruptive-cross-sell&status=200&times=0&body=${nothing}`);
  const browser = await launchBrowser(port);
  try {
    const typing = await (await newGuest(browser)).open(FINDER, earlyField);
    const guest = await newGuest(browser);
    const finder = await guest.open(FINDER, searchField);
    const files = guest.code();
    await finder.line.finishRequests();
    await finder.page.close();
    const before = guest.code();
    const again = await guest.open(FINDER, searchField);
    const codeAgain = guest.code() - before;
    const order = await countOrderTrips(again.page, again.line);
    // Otherwise the confirmation wouldn't count as viewed, and the next visit would show it again.
    await again.line.finishRequests();
    const cards = (page) => page.locator('.product-card');
    const menu = await (await newGuest(browser)).open(MENU, cards);
    // Opening the menu begins the next order, so the last visit has a bag.
    const next = await guest.open(MENU, cards);
    await next.line.finishRequests();
    await next.page.close();
    const withBag = await guest.open(FINDER, searchField);
    const trips = {
      typing: typing.trips,
      finder: finder.trips,
      menu: menu.trips,
      again: again.trips,
      withBag: withBag.trips,
    };
    return { files, codeAgain, order, ...trips };
  } finally {
    await browser.close();
  }
}

/** Creates a guest with an empty browser, whose requests are held until the page has sent all it can. */
async function newGuest(browser) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, reducedMotion: 'reduce' });
  /** URLs of files that the browser never requests again. */
  const kept = new Set();
  let code = 0;
  const open = async (address, target) => {
    const page = await context.newPage();
    const wire = await context.newCDPSession(page);
    const line = requestGate(page, wire, kept);
    wire.on('Network.responseReceived', ({ response: { url, headers, fromDiskCache } }) => {
      if (/immutable/.test(headers['cache-control'])) kept.add(url);
      if (CODE.test(url) && !fromDiskCache) code++;
    });
    await wire.send('Network.enable');
    await wire.send('Fetch.enable');
    const go = async () => void page.goto(address).catch(() => undefined);
    return { page, line, trips: await line.countTrips(go, () => target(page).first()) };
  };
  return { open, code: () => code };
}

/** Limits the wait, because a loading page doesn't respond. */
const withTimeLimit = (answer) => Promise.race([answer.catch(() => undefined), pause(1000)]);

/** Holds requests until the page can do nothing more without them. Pictures and cached files aren't held. */
function requestGate(page, wire, kept) {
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
  /** Whether the page is idle, apart from requests that never end. */
  const isQuiet = async () => {
    if (running.size && performance.now() - latest < REQUEST_TIMEOUT_MS) return false;
    if (performance.now() - latest < QUIET) return false;
    await withTimeLimit(page.evaluate(() => new Promise((idle) => window.requestIdleCallback(idle))));
    return performance.now() - latest >= QUIET;
  };
  const releaseHeld = () => {
    const waiting = [...held];
    held.clear();
    running.clear();
    for (const [request, network] of waiting) release(request, network);
    return waiting.length > 0;
  };

  /** Returns the number of round trips from `tap` until `target` is visible. */
  const countTrips = async (tap, target) => {
    await tap();
    const limit = performance.now() + 180_000;
    for (let count = 0; ;) {
      if (await withTimeLimit(target().isVisible())) return count;
      if (performance.now() > limit) throw new Error(`This never came: ${target()}`);
      if (await isQuiet()) count += releaseHeld() ? 1 : 0;
      else await pause();
    }
  };
  /** Lets all requests finish, as between two taps. */
  const finishRequests = async () => {
    for (let quiet = 0; quiet < 8; await pause(100)) quiet = (await isQuiet()) && !releaseHeld() ? quiet + 1 : 0;
  };
  return { countTrips, finishRequests };
}

async function countOrderTrips(page, line) {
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
        await button('Place Order').scrollIntoViewIfNeeded();
        await pause(1200); // the button ignores guests who can't have read the total yet
        await button('Place Order').click();
      },
      () => page.getByText('Thank you!'),
    ],
  ];
  const rows = [];
  for (const [name, tap, target] of steps) {
    await line.finishRequests();
    rows.push({ name, trips: await line.countTrips(tap, target) });
  }
  return rows;
}
