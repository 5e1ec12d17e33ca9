import { expect, type Page } from '@playwright/test';
import { button, expectAccessible, newMember, signIn, test } from '../guest';

const code = (page: Page) => page.getByRole('img', { name: 'My code' });
const reward = (page: Page) => page.getByRole('heading', { name: 'Maple-Salt Fries' }).filter({ visible: true });

test('a reward for use in the restaurant is bought once, and its code can be shown again', async ({ page }) => {
  const bought: unknown[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/punchh/reward')) bought.push(request.postDataJSON());
  });
  await page.goto('/rewards');
  await signIn(page, await newMember());
  // The link alone doesn't buy the reward.
  await page.goto('/rewards/check-in-store?rewardId=301');
  await expect(reward(page)).toBeVisible();
  expect(bought).toEqual([]);

  await button(page, 'View Details').click();
  await button(page, /redeem at restaurant/i).dblclick();
  await button(page, 'Yes, redeem at restaurant').dblclick();
  await expect(code(page)).toBeVisible();
  await expect(page.getByRole('timer')).toContainText('Valid for');
  await expectAccessible(page, 'the code at the till');

  await page.reload();
  await expect(code(page)).toBeVisible();
  await page.goto('/rewards');
  await page.goBack();
  await expect(reward(page)).toBeVisible();
  await expect(code(page)).toBeVisible();
  await page.goto('/rewards/check-in-store');
  await expect(reward(page)).toBeVisible();

  await button(page, 'Remove').click();
  await expect(reward(page)).toBeHidden();
  await expect(code(page)).toBeVisible();
  expect(bought).toEqual([{ redeemable_id: 301 }]);
});
