import { expect, type Page } from '@playwright/test';
import { button, goToCheckout, test } from '../guest';

const DECLINED = '4000001234560203';
const ACCEPTED = '4000001234567899';
const SECURITY_CODE = '7391';
const GIFT_CARD = '600187650300';
const PIN = '1234';

const stored = (page: Page) => page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]));

/** Collects everything that the page logs, with the full content of objects, and each URL. */
function listen(page: Page) {
  const seen: unknown[] = [];
  page.on('framenavigated', (frame) => seen.push(frame.url()));
  page.on('console', (message) => {
    seen.push(message.text(), ...message.args().map((value) => value.jsonValue().catch(() => null)));
  });
  return async () => JSON.stringify(await Promise.all(seen));
}

test('no card, PIN or payment token stays in the browser after an order', async ({ page }) => {
  const told = listen(page);
  const orders: string[] = [];
  page.on('request', (request) => request.url().includes('/pci/submit/') && orders.push(request.postData() ?? ''));

  await page.goto('/');
  await goToCheckout(page);
  await button(page, 'Add Gift Card').click();
  await page.getByLabel('Gift card number').fill(GIFT_CARD);
  await page.getByLabel('PIN of the gift card').fill(PIN);
  await button(page, 'Add Card').click();
  await expect(page.getByText('$3.00 Applied to Order Total')).toBeVisible();
  const cardNumber = page.getByRole('textbox', { name: 'Card number', exact: true });
  await cardNumber.fill(DECLINED);
  await page.getByRole('textbox', { name: 'Security code' }).fill(SECURITY_CODE);
  await page.getByLabel(/expiration date/).fill('12/29');
  await page.getByLabel(/postal code/).fill('45402');
  const placeOrder = button(page, 'Place Order');
  await placeOrder.click();
  await expect(page.getByText(/^Credit Card Declined/).first()).toBeVisible();
  const afterRefusal = await stored(page);
  await cardNumber.fill(ACCEPTED);
  await placeOrder.click();
  await expect(page.getByText('Thank you!')).toBeVisible();

  const tokens = orders.flatMap((order) => order.match(/(?<="(?:cc|cvv)-)[\w-]+/g) ?? []);
  expect(tokens).toHaveLength(4);
  expect(orders[1]).toContain(GIFT_CARD);
  const traces = [afterRefusal, await stored(page), await told()].join();
  const secrets = [DECLINED, ACCEPTED, SECURITY_CODE, GIFT_CARD, PIN, ...tokens];
  expect(secrets.filter((secret) => new RegExp(`\\b${secret}\\b`).test(traces))).toEqual([]);
});
