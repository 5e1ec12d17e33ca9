import { expect } from '@playwright/test';
import { confirmedOrder, expectAccessible, goToCheckout, payAndClose, shown, test } from '../guest';

test('an order that doesn’t reach the kitchen is shown at the next start, and a day later as not started', async ({
  page,
}) => {
  await page.goto('/');
  await goToCheckout(page);
  await payAndClose(page);

  await page.route('**/manualfire*', (route) => route.abort());
  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  await expect(shown(page, 'We could not reach the kitchen yet, and keep trying.')).toBeVisible();

  await page.clock.fastForward('24:00:00');
  await page.unroute('**/manualfire*');
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Your order was not started.' })).toBeVisible();
  await expect(page.getByRole('alert').getByRole('link', { name: /^\(\d{3}\)/ })).toBeVisible();
  await expect(page.getByText('Thank you')).toHaveCount(0);
  await expectAccessible(page, 'the end of an order that no kitchen began');
  expect((await confirmedOrder(page)).status).toBe('Pending Manual Fire');
});
