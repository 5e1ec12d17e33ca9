import { expect } from '@playwright/test';
import { confirmedOrder, expectAccessible, goToCheckout, payAndClose, test } from '../guest';
import { beginAsGuest, closeReview } from '../phone';

test('an order reaches the kitchen, and its guest hears of it, although the app was closed too early', async ({
  page,
}) => {
  await beginAsGuest(page);
  await goToCheckout(page);
  await payAndClose(page);

  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  await closeReview(page);
  expect((await confirmedOrder(page)).status).toBe('In Progress');
  await expectAccessible(page, 'the confirmation after a start');
  // Nobody reads as fast as a test.
  await page.clock.runFor(1000);
  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/recent$/);
});
