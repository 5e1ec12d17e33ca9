// How soon a long menu shows its first cards, in a real browser with the built app.
/* global document, window, MutationObserver, requestAnimationFrame -- of the page that is measured */
import { spawn, spawnSync } from 'node:child_process';
import { createInterface } from 'node:readline';
import { chromium } from '@playwright/test';
import { NG, findBrowser, stop } from './prepare.mjs';

const ROUNDS = 9;
const PRODUCTS = 200;
const DIST = 'dist/bench';
const MENU = /\/restaurants\/\d+\/menu/;

/** The middle and the slowest of several visits, in milliseconds from the last answer that the page waits for. */
export async function firstCards() {
  const build = [NG, 'build', '--configuration=production,web', '--output-path', DIST];
  const { status, stderr } = spawnSync(process.execPath, build, { encoding: 'utf8' });
  if (status !== 0) stop(`The app could not be built:\n${stderr}`);
  const server = spawn(process.execPath, ['--import', 'tsx', 'platform/server.ts', `${DIST}/browser`], {
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  try {
    const [port] = await new Promise((found) =>
      createInterface(server.stdout).on('line', (line) => found(/(?<=localhost:)\d+/.exec(line))),
    );
    const args = [`--host-resolver-rules=MAP localhost:3000 localhost:${port}`];
    const browser = await chromium.launch({ executablePath: findBrowser(), args });
    const times = [];
    for (let round = 0; round <= ROUNDS; round++) times.push(await visit(browser, port));
    await browser.close();
    // The first visit only warms the server.
    const sorted = times.slice(1).sort((one, other) => one - other);
    return { middle: sorted[Math.floor(ROUNDS / 2)], slowest: sorted.at(-1) };
  } finally {
    server.kill();
  }
}

async function visit(browser, port) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.route(MENU, async (route) => {
    // Sent from here, not by the browser: its rule for the address does not count.
    const response = await route.fetch({ url: route.request().url().replace(':3000', `:${port}`) });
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
