import { expect } from '@playwright/test';
import { confirmedOrder, expectAccessible, goToCheckout, payAndClose, test } from '../guest';
import { beginAsGuest, closeReview } from '../phone';

test('if the app was closed too early, the order is prepared, and confirmed at the next start', async ({ page }) => {
  await beginAsGuest(page);
  await goToCheckout(page);
  await payAndClose(page);

  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  await closeReview(page);
  await expect.poll(async () => (await confirmedOrder(page)).status).toBe('In Progress');
  await expectAccessible(page, 'the confirmation after a start');
  // The confirmation counts as viewed after a second.
  await page.clock.runFor(1000);
  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/recent$/);
});
