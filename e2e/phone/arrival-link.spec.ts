import { expect } from '@playwright/test';
import { expectAccessible, tabBar, test } from '../guest';

test('the link of an arrival opens its page in the phone app, also at the first start', async ({ page }) => {
  await page.goto('/order/arrival/o-2');
  await expect(page.getByText('You are checked-in!')).toBeVisible();
  await expectAccessible(page, 'the arrival in the phone app');
  await page.getByRole('link', { name: 'Continue' }).click();
  await page.getByText('Continue as Guest').click();
  await expect(tabBar(page).first()).toBeVisible();
  await page.goto('/order/arrival/o-2');
  await expect(page.getByText('You are checked-in!')).toBeVisible();
  await expect(page.getByRole('link', { name: 'Continue' })).toBeHidden();
});
