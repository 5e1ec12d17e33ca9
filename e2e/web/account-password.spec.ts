import { expect } from '@playwright/test';
import { button, expectAccessible, shown, test } from '../guest';

test('a member resets a forgotten password by e-mail, changes it in the settings and stays signed in', async ({
  page,
}) => {
  const field = (name: string) => page.getByRole('textbox', { name, exact: true }).filter({ visible: true });
  await page.goto('/account/forgot-password');
  await button(page, 'Continue').press('Enter');
  await expect(field('Email')).toBeFocused();
  await field('Email').fill('empty@example.com');
  await button(page, 'Continue').click();
  await expect(shown(page, 'Update Your Password')).toBeVisible();

  await page.goto('/account/forgot-password?email=empty%40example.com&code=123456');
  await expect(field('Confirmation Code')).toHaveValue('123456');
  await expect(page).toHaveURL(/forgot-password$/);
  await field('Password').fill('Maple1234!');
  await field('Confirm Password').fill('Maple1234!');
  await expectAccessible(page, 'the new password');
  await button(page, 'Submit').click();
  await button(page, 'OK').click();

  await expect(page).toHaveURL(/account\/login/);
  // The previous page, which is still closing, also has an Email field.
  await page.locator('app-custom-sign-in').getByLabel('Email').fill('empty@example.com');
  await field('Password').fill('Maple1234!');
  await button(page, 'LogIn').click();
  await expect(shown(page, 'Hi, Emma')).toBeVisible();

  await page.goto('/account/settings');
  await field('Current Password').fill('Maple1234!');
  await field('New Password').fill('Demo1234!');
  await field('Confirm Password').fill('Demo1234!');
  await button(page, 'Change Password').click();
  await button(page, 'OK').click();
  await expect(field('Current Password')).toHaveValue('');

  // After the token has expired, only the new password's session can be renewed.
  const renewal = page.waitForResponse(/profiles\/refresh/);
  await page.clock.fastForward('05:00');
  await page.reload();
  expect((await renewal).status()).toBe(200);
  await expect(field('First Name')).toBeVisible();
  await expect(shown(page, 'Hi, Emma')).toBeVisible();
});
