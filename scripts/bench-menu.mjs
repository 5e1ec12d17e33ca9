// How soon a long menu shows its first cards, in a real browser with the built app.
/* global document, window, MutationObserver, requestAnimationFrame -- of the page that is measured */
import { launchBrowser } from './bench-browser.mjs';

const ROUNDS = 9;
const PRODUCTS = 200;
const MENU = /\/restaurants\/\d+\/menu/;

/** The middle and the slowest of several visits, in milliseconds from the last answer that the page waits for. */
export async function firstCards(port) {
  const browser = await launchBrowser(port);
  const times = [];
  for (let round = 0; round <= ROUNDS; round++) times.push(await visit(browser, port));
  await browser.close();
  // The first visit only warms the server.
  const sorted = times.slice(1).sort((one, other) => one - other);
  return { middle: sorted[Math.floor(ROUNDS / 2)], slowest: sorted.at(-1) };
}

/** The middle and the quickest of several first taps on another category, in milliseconds, on a device four times slower. */
export async function otherCategory(port) {
  const browser = await launchBrowser(port);
  const times = [];
  for (let round = 0; round < ROUNDS; round++) {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
    const page = await context.newPage();
    await page.goto('http://localhost:3000/location/main-street/menu/burgers');
    await page.locator('.product-card').first().waitFor();
    await page.waitForLoadState('networkidle');
    const wire = await context.newCDPSession(page);
    await wire.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    times.push(await page.evaluate(tapCategory));
    await context.close();
  }
  await browser.close();
  const sorted = times.sort((one, other) => one - other);
  return { middle: sorted[Math.floor(ROUNDS / 2)], quickest: sorted[0] };
}

/** Runs in the page. */
function tapCategory() {
  const before = new Set(document.querySelectorAll('.product-card'));
  const start = performance.now();
  document.querySelector('a.chip[aria-current="true"] + a.chip').click();
  return new Promise((done) => {
    const look = () => {
      const isThere = [...document.querySelectorAll('.product-card')].some((card) => !before.has(card));
      // What is there in this frame is on screen when the next one begins.
      requestAnimationFrame(isThere ? () => done(performance.now() - start) : look);
    };
    requestAnimationFrame(look);
  });
}

async function visit(browser, port) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.route(MENU, async (route) => {
    // Sent from here, not by the browser: its rule for the address does not count.
    const response = await route.fetch({ url: route.request().url().replace(':3000', `:${port}`) });
    // The menu is asked for ahead of the app, which has to be there before its own time counts.
    await page.locator('app-menu-outline').waitFor();
    await route.fulfill({ response, json: lengthened(await response.json()) });
  });
  await page.addInitScript(() => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector('.product-card')) return;
      watch.disconnect();
      window.drawn = performance.now();
      // What was drawn in this frame is on screen in the next one.
      requestAnimationFrame(() => requestAnimationFrame((shown) => (window.shown = shown)));
    });
    watch.observe(document, { childList: true, subtree: true });
  });
  await page.goto('http://localhost:3000/location/main-street/menu/burgers');
  await page.waitForFunction(() => window.shown);
  const time = await page.evaluate(() => {
    const answers = performance.getEntriesByType('resource').filter(({ name }) => name.includes('/api/'));
    return window.shown - Math.max(...answers.map((answer) => answer.responseEnd).filter((end) => end < window.drawn));
  });
  await page.close();
  return time;
}

/** All products in one category, over and over. */
function lengthened(menu) {
  const burgers = menu.categories.find(({ slug }) => slug === 'burgers');
  const all = menu.categories.flatMap(({ products }) => products);
  burgers.products = Array.from({ length: PRODUCTS }, (_, index) => {
    const product = all[index % all.length];
    return { ...product, id: product.id * 1000 + index, name: `${product.name} ${index}` };
  });
  return menu;
}
