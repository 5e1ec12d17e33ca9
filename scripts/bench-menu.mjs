// Measures how soon a menu and another category show cards, in a real browser with the built app.
/* global document, window, MutationObserver, requestAnimationFrame -- of the page that is measured */
import { launchBrowser } from './bench-browser.mjs';

const ROUNDS = 9;
const PRODUCTS = 200;
const MENU = /\/restaurants\/\d+\/menu/;

/** Returns the median and the slowest time of several visits, in milliseconds after the last needed response. */
export async function measureFirstCards(port) {
  const browser = await launchBrowser(port);
  const times = [];
  for (let round = 0; round <= ROUNDS; round++) times.push(await visit(browser, port));
  await browser.close();
  // The first visit only warms up the server.
  const sorted = times.slice(1).sort((one, other) => one - other);
  return { middle: sorted[Math.floor(ROUNDS / 2)], slowest: sorted.at(-1) };
}

/** Returns the median and quickest time to open another category, in milliseconds, on a CPU slowed four times. */
export async function measureOtherCategory(port) {
  const browser = await launchBrowser(port);
  const times = [];
  for (let round = 0; round < ROUNDS; round++) {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
    const page = await context.newPage();
    await page.goto('http://localhost:3000/location/main-street/menu/burgers');
    await page.locator('.product-card').first().waitFor();
    await page.waitForLoadState('networkidle');
    // The app now starts what the first page doesn't need. That would be measured, too.
    await page.waitForTimeout(2000);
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
      // Cards added in this frame are visible when the next frame begins.
      requestAnimationFrame(isThere ? () => done(performance.now() - start) : look);
    };
    requestAnimationFrame(look);
  });
}

async function visit(browser, port) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.route(MENU, async (route) => {
    // The browser's host mapping doesn't apply here, so use the real port.
    const response = await route.fetch({ url: route.request().url().replace(':3000', `:${port}`) });
    // The menu is requested before the app runs. Wait, so that the app's start isn't measured.
    await page.locator('app-menu-outline').waitFor();
    await route.fulfill({ response, json: lengthened(await response.json()) });
  });
  await page.addInitScript(() => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector('app-root .product-card')) return;
      watch.disconnect();
      window.drawn = performance.now();
      // Cards drawn in this frame are visible in the next one.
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

/** Returns the menu with `PRODUCTS` products in one category. */
function lengthened(menu) {
  const burgers = menu.categories.find(({ slug }) => slug === 'burgers');
  const all = menu.categories.flatMap(({ products }) => products);
  burgers.products = Array.from({ length: PRODUCTS }, (_, index) => {
    const product = all[index % all.length];
    return { ...product, id: product.id * 1000 + index, name: `${product.name} ${index}` };
  });
  return menu;
}
