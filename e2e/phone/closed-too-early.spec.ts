import { expect } from '@playwright/test';
import { button, confirmedOrder, expectAccessible, goToCheckout, test } from '../guest';
import { beginAsGuest, closeReview } from '../phone';

test('an order reaches the kitchen, and its guest hears of it, although the app was closed too early', async ({
  page,
}) => {
  await beginAsGuest(page);
  await goToCheckout(page);
  await page.getByText('Pay In Store').click();

  // From the moment at which the order is there nothing gets through.
  await page.route('**/olo/orders/**', () => undefined);
  await button(page, 'Place Order').click();
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  await page.goto('about:blank');
  await page.unroute('**/olo/orders/**');

  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  await closeReview(page);
  expect((await confirmedOrder(page)).status).toBe('In Progress');
  await expectAccessible(page, 'the confirmation after a start');
  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/recent$/);
});
