import { expect } from '@playwright/test';
import { button, expectAccessible, test } from '../guest';

test('a guest corrects the sign-up form and signs up', async ({ page, context }) => {
  await page.goto('/account/login');
  await page.getByRole('link', { name: 'Join Now' }).click();
  await expect(page.getByRole('heading', { name: 'Join Perkwell' })).toBeVisible();
  const field = (name: string | RegExp) => page.locator('app-custom-sign-up').getByLabel(name).first();

  await field('First Name').fill('Noa');
  await field('Phone Number').pressSequentially('9375550142');
  await field('Birthday').pressSequentially('0229');
  await button(page, 'Sign Up').click();
  await expect(field('Last Name')).toBeFocused();
  await expect(page.getByText('You must accept the terms and conditions')).toBeVisible();
  await expectAccessible(page, 'the sign-up form with its errors');

  await field('Last Name').pressSequentially('New');
  await field('Email').pressSequentially('ann@example.com');
  await field('ZIP Code').pressSequentially('45402');
  await field(/^Password/).pressSequentially('Secret#123');
  await field('Confirm Password').pressSequentially('Secret#123');
  // Opening the terms doesn't clear the form.
  const terms = context.waitForEvent('page');
  await page.getByRole('link', { name: 'Perkwell™ Terms and Conditions' }).press('Enter');
  await (await terms).close();
  await field('Agree to Perkwell').check();
  await button(page, 'Sign Up').click();
  await expect(page.getByText('An account exists with this email address.')).toBeVisible();
  await button(page, 'Ok').click();

  await field('Email').fill('Noa.New@example.com');
  const answer = page.waitForResponse(/\/api\/profiles$/);
  await button(page, 'Sign Up').click();
  expect(await (await answer).json()).toMatchObject({ deliveryMedium: 'EMAIL' });
});
