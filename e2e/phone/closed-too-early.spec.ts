import { expect } from '@playwright/test';
import { button, confirmedOrder, expectAccessible, goToCheckout, test } from '../guest';
import { beginAsGuest, closeReview } from '../phone';

test('an order reaches the kitchen although the app was closed too early', async ({ page }) => {
  await beginAsGuest(page);
  await goToCheckout(page);
  await page.getByText('Pay In Store').click();

  let isClosed = false;
  await page.route('**/manualfire*', (route) => (isClosed ? route.continue() : undefined));
  await button(page, 'Place Order').click();
  await closeReview(page);
  expect((await confirmedOrder(page)).status).toBe('Pending Manual Fire');

  isClosed = true;
  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  await closeReview(page);
  await expect.poll(async () => (await confirmedOrder(page)).status).toBe('In Progress');
  await expectAccessible(page, 'the confirmation after a start');
  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/recent$/);
});
