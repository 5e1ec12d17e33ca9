import { expect } from '@playwright/test';
import { button, test } from '../guest';

test('the phone app opens for a member who comes back from another service', async ({ page }) => {
  await page.goto('/');
  await page.getByText('Continue as Guest').click();
  await page.getByRole('tab', { name: 'Account' }).click();
  await page.getByRole('link', { name: 'Sign In', exact: true }).click();
  await button(page, /with google/i).click();
  await page.getByRole('link', { name: 'Continue as Ann' }).click();
  await expect(page.getByRole('tab', { name: 'My Code' })).toBeVisible();
  await expect(page).not.toHaveURL(/oauth|account/);
});
