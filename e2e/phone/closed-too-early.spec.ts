import { expect } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  confirmedOrder,
  expectAccessible,
  fillGuest,
  startOrder,
  tabBar,
  test,
} from '../guest';
import { closeReview } from '../phone';

test('an order reaches the kitchen although the app was closed too early', async ({ page }) => {
  await page.goto('/');
  await page.getByText('Continue as Guest').click();
  await tabBar(page).filter({ hasText: 'Order' }).click();
  await startOrder(page);
  await addProduct(page, SALAD);
  await bagButton(page).click();
  await button(page, 'Checkout').click();
  await fillGuest(page);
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
