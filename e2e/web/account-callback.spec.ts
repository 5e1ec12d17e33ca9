import { expect, type Page } from '@playwright/test';
import { button, shown, test } from '../guest';

/** Opens the sign-in page of another service, and clicks the link `answer` there. */
async function signInElsewhere(page: Page, answer: string) {
  await page.goto('/account/login');
  await button(page, /with google/i).click();
  await page.getByRole('link', { name: answer }).click();
}

test('a sign-in with another service leaves no code in the URL or in `localStorage`', async ({ page }) => {
  await signInElsewhere(page, 'Continue as Ann');
  await expect(page).not.toHaveURL(/oauth|account/);
  const stored = () => page.evaluate(() => JSON.stringify(localStorage));
  await expect.poll(stored).toContain('ann@example.com');
  expect(await stored()).not.toMatch(/callback\?|code=/);
});

test('a guest who refuses at the other service continues as a guest', async ({ page }) => {
  await signInElsewhere(page, 'Refuse');
  await expect(shown(page, 'We had trouble retrieving your external profile.')).toBeVisible();
  await button(page, 'Okay').click();
  await expect(page).not.toHaveURL(/oauth|account/);
});

test('a return without data starts the sign-in again', async ({ page }) => {
  await signInElsewhere(page, 'Come back with nothing');
  await expect(page.locator('app-custom-default-callback')).toBeVisible();
  await page.clock.runFor(7000);
  await page.getByRole('link', { name: 'Already registered' }).click();
  await expect(shown(page, 'We had trouble retrieving your external profile.')).toBeVisible();
});

test('ignores the code of a sign-in that was not started in the app', async ({ page, context }) => {
  const other = await context.newPage();
  await other.goto('/stub/signin?provider=google&redirect_uri=http://localhost:3000/nowhere');
  const link = await other.getByRole('link', { name: 'Continue as Ann' }).getAttribute('href');
  await page.goto(`/oauth/callback${new URL(link!).search}`);
  await expect(page).toHaveURL(/\/account\/login$/);
  await expect(shown(page, 'Please sign in again.')).toBeVisible();
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('ann@example.com');
});
