import { expect, test } from '@playwright/test';
import { writeFileSync } from 'node:fs';
import { SALAD, START_ORDER } from '../guest';
import { ask, placedOrders, platformPort, type Project } from '../platform';
import { BROWSERS, screenOf } from './screen';

type Screen = ReturnType<typeof screenOf>;

/** The XPath of an element with the text `name`, or with a label that begins with `name`. */
const named = (name: string) => `//*[text()[normalize-space()="${name}"] or starts-with(@aria-label, "${name}")]`;
const field = (label: string) =>
  `//input[ancestor::label[contains(., "${label}")] or @id=//label[contains(., "${label}")]/@for]`;

for (const browser of ['Firefox', 'WebKit'] as const) {
  test(`a guest orders in ${browser}, although a file of the start and one of the bag are lost`, async () => {
    await ask('web', '/demo/reset');
    const lostFiles = process.env['LOST_FILES']!.split(' ');
    for (const file of lostFiles) await ask('web', `/demo/next?on=${file}&status=503`);
    // The start file arrives late, so that the guest has typed when Firefox reloads the page for it.
    await ask('web', `/demo/next?on=${lostFiles[0]}&delay=3000`);
    // The field may still be that of index.html, whose text the app takes over.
    await open(browser, 'web', (screen) => order(screen, 'Search Using Street', { withReader: browser === 'Firefox' }));
    expect(await ask('web', '/demo/next'), 'files that were never requested').toEqual([]);
  });
}

test('a guest orders in the phone app', async () => {
  await open('WebKit', 'phone', async (screen) => {
    await screen.tap(named('Continue as Guest'));
    await screen.tap('//app-tab-bar//*[normalize-space()="Order"]');
    await order(screen, 'enter location address');
  });
});

/** Opens the app in a browser, runs the guest's steps, and expects one order after them. */
async function open(browser: keyof typeof BROWSERS, app: Project, steps: (screen: Screen) => Promise<void>) {
  const driver = await BROWSERS[browser]();
  try {
    await driver.manage().window().setRect({ width: 390, height: 844 });
    await driver.get(`http://localhost:${platformPort(app)}/`);
    await steps(screenOf(driver));
  } finally {
    writeFileSync(test.info().outputPath('last-screen.png'), await driver.takeScreenshot(), 'base64');
    await driver.quit();
  }
  expect(await placedOrders(app)).toHaveLength(1);
}

/**
 * Searches a restaurant, orders a salad there and pays in the store. With `withReader`, the guest uses a screen reader after
 * some clicks with the mouse.
 */
async function order({ see, tap, type, activate }: Screen, search: string, { withReader = false } = {}) {
  await type(field(search), 'Dayton');
  await tap('//app-custom-location-search//li//button');
  await tap(named(START_ORDER));
  await tap(named(SALAD.category));
  await tap(named(`Order ${SALAD.product}`));
  await tap(named(SALAD.choice));
  if (withReader) tap = activate;
  await tap(named('Add to Bag'));
  await tap(named('Navigate to bag, 1 item'));
  // While the suggestions are open, a screen reader can't reach the page.
  if (withReader) await tap(named('Close'), { readFor: 1000 });
  await tap('//button[normalize-space()="Checkout"]');
  await type(field('First Name'), 'Ann');
  await type(field('Last Name'), 'Lee');
  await type(field('Email'), 'guest@example.com');
  await type(field('Phone'), '9375550100');
  await tap(named('Pay In Store'));
  await tap('//button[normalize-space()="Place Order"]', { readFor: 2100 });
  await see(named('Thank you!'));
}
