import { expect, test } from '@playwright/test';
import { writeFileSync } from 'node:fs';
import { SALAD, START_ORDER } from '../guest';
import { ask, placedOrders, platformPort } from '../platform';
import { BROWSERS, screenOf } from './screen';

/** The XPath of an element with the text `name`, or with a label that begins with `name`. */
const named = (name: string) => `//*[text()[normalize-space()="${name}"] or starts-with(@aria-label, "${name}")]`;
const field = (label: string) =>
  `//input[ancestor::label[contains(., "${label}")] or @id=//label[contains(., "${label}")]/@for]`;

for (const [name, open] of Object.entries(BROWSERS)) {
  test(`a guest orders in ${name}, although a file of the start and one of the bag are lost`, async () => {
    await ask('web', '/demo/reset');
    const lostFiles = process.env['LOST_FILES']!.split(' ');
    for (const file of lostFiles) await ask('web', `/demo/next?on=${file}&status=503`);
    // The start file arrives late, so that the guest has typed when Firefox reloads the page for it.
    await ask('web', `/demo/next?on=${lostFiles[0]}&delay=3000`);

    const driver = await open();
    const { see, tap, type } = screenOf(driver);
    try {
      await driver.manage().window().setRect({ width: 390, height: 844 });
      await driver.get(`http://localhost:${platformPort('web')}/`);
      // The field may still be that of index.html, whose text the app takes over.
      await type(field('Search Using Street'), 'Dayton');
      await tap('//app-custom-location-search//li//button');
      await tap(named(START_ORDER));
      await tap(named(SALAD.category));
      await tap(named(`Order ${SALAD.product}`));
      await tap(named(SALAD.choice));
      await tap(named('Add to Bag'));
      await tap(named('Navigate to bag, 1 item'));
      await tap(named('Checkout'));
      await type(field('First Name'), 'Ann');
      await type(field('Last Name'), 'Lee');
      await type(field('Email'), 'guest@example.com');
      await type(field('Phone'), '9375550100');
      await tap(named('Pay In Store'));
      await tap(named('Place Order'));
      await see(named('Thank you!'));
    } finally {
      writeFileSync(test.info().outputPath('last-screen.png'), await driver.takeScreenshot(), 'base64');
      await driver.quit();
    }
    expect(await placedOrders('web')).toHaveLength(1);
    expect(await ask('web', '/demo/next'), 'files that were never requested').toEqual([]);
  });
}
