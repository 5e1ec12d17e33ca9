import { expect } from '@playwright/test';
import { test } from '../guest';
import { simulatePhone } from '../phone';

test('the home page shows a new campaign when the guest returns to the app, and moves nothing', async ({ page }) => {
  const phone = await simulatePhone(page, 'ios');
  const campaigns = page.waitForResponse('**/content_cards/sync');
  await page.goto('/');
  await page.getByText('Continue as Guest').click();
  await expect(page.getByText('Smoky Bacon is back')).toBeVisible();
  const join = page.getByRole('link', { name: 'Join Now' });
  const top = async () => (await join.boundingBox())?.y ?? NaN;
  const place = await top();

  const text = await (await campaigns).text();
  const body = text.replaceAll('card-1', 'card-new').replaceAll('Smoky Bacon', 'Maple Pie');
  await page.route('**/content_cards/sync', (route) => route.fulfill({ contentType: 'application/json', body }));
  await page.clock.runFor('10:00');
  await phone.returnToApp();
  await expect(page.getByText('Maple Pie is back')).toBeVisible();
  await expect(page.getByText('Smoky Bacon is back')).toHaveCount(0);
  expect(Math.abs((await top()) - place)).toBeLessThan(8);
});
