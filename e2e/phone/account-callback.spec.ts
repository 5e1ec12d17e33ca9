import { expect } from '@playwright/test';
import { button, tabBar, test } from '../guest';

test('returns to the phone app after a sign-in with another service', async ({ page }) => {
  await page.goto('/');
  await page.getByText('Continue as Guest').click();
  await tabBar(page).filter({ hasText: 'Account' }).click();
  await page.getByRole('link', { name: 'Sign In', exact: true }).click();
  await button(page, /with google/i).click();
  await page.getByRole('link', { name: 'Continue as Ann' }).click();
  await expect(tabBar(page).filter({ hasText: 'My Code' })).toBeVisible();
  await expect(page).not.toHaveURL(/oauth|account/);
});
