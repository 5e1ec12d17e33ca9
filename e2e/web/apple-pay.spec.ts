import { expect, type Locator } from '@playwright/test';
import { button, confirmedOrder, goToCheckout, test } from '../guest';
import { placedOrders } from '../platform';

test('Apple Pay charges the total that its sheet has shown', async ({ page }) => {
  await page.addInitScript({ path: 'platform/stub/apple-pay.js' });
  const asked = page.waitForRequest(/billingschemes/);
  await page.goto('/');
  await goToCheckout(page);

  // Another device adds a tip, which this page doesn't know.
  const tip = (await asked).url().replace(/billingschemes.*/, 'tip');
  await page.evaluate((url) => fetch(url, { method: 'PUT', body: '{"amount":4}' }), tip);
  const sheet = page.getByRole('dialog', { name: 'Wallet' });
  const shownTotal = async (place: Locator) => Number((await place.innerText()).match(/\d+\.\d+/)?.[0]);
  const pay = async () => {
    await button(page, 'Place Order').click();
    const total = await shownTotal(sheet);
    await sheet.getByRole('button', { name: 'Pay' }).click();
    return total;
  };
  const first = await pay();
  const notice = page.getByText('Your total is now');
  await expect(notice).toBeVisible();
  const total = await shownTotal(notice);
  expect(total).toBeGreaterThan(first);
  const [, basketid] = /baskets\/([^/]+)/.exec(tip)!;
  expect((await placedOrders('web')).filter((order) => order.basketid === basketid)).toEqual([]);

  await page.clock.runFor('00:01'); // to read the total
  expect(await pay()).toBe(total);
  await expect(page.getByText('Thank you!')).toBeVisible();
  expect((await confirmedOrder(page)).total).toBe(total);
});
