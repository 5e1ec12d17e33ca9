import { expect } from '@playwright/test';
import { button, expectAccessible, tabBar, test } from '../guest';

test('the phone app shows its welcome slides only once', async ({ page }) => {
  await page.goto('/');
  await expect(page).toHaveURL(/\/order\/app-home$/);
  const header = page.getByRole('navigation');
  await expect(header.or(tabBar(page))).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'Find your nearest bite' })).toBeInViewport();
  const next = button(page, 'Next');
  for (const title of ['Save your favorites', 'Reach for the stars', 'Unwrap something warm']) {
    await next.click();
    await expect(page.getByRole('heading', { name: title })).toBeInViewport();
    await expectAccessible(page, `the slide "${title}"`);
  }
  await expect(next).toBeDisabled();

  await page.getByText('Continue as Guest').click();
  const tabs = ['Home', 'Order', 'Account'];
  await expect(tabBar(page)).toHaveText(tabs);
  await expect(page.getByRole('link', { name: 'mapleys logo' })).toBeVisible();

  await page.goto('/');
  await expect(tabBar(page)).toHaveText(tabs);
  await expect(page).not.toHaveURL(/app-home/);
  await expectAccessible(page, 'the first page of a later start');
});
