import { expect } from '@playwright/test';
import { button, expectAccessible, shown, test } from '../guest';
import { ask } from '../platform';

test('a member changes the profile and saved data, and a sign-out removes them from the page', async ({
  page,
  context,
}) => {
  await page.goto('/account/login');
  await page.getByLabel('Email').fill('ann@example.com');
  await page.getByRole('textbox', { name: 'Password' }).fill('Demo1234!');
  await button(page, 'LogIn').click();
  await expect(page).not.toHaveURL(/login/);
  await shown(page, 'Hi, Ann').click();
  await page.getByRole('link', { name: 'Account Details' }).click();

  const [lastName, phone] = [page.getByLabel('Last Name'), page.getByLabel('Phone number')];
  await expect(shown(page, '12 Oak Ave,')).toBeVisible();
  await expect(shown(page, 'Columbus, OH 43215')).toBeVisible();
  await expectAccessible(page, 'the settings');

  await lastName.fill('Refused');
  await button(page, 'Save').click();
  await expect(shown(page, 'This name cannot be used.')).toBeVisible();
  await button(page, 'OK').click();
  await expect(lastName).toHaveValue('Lee');

  const sms = page.getByRole('checkbox', { name: /SMS/ });
  await phone.fill('937555');
  await sms.click();
  await expect(sms).not.toBeChecked();
  await expect(phone).toBeFocused();
  await phone.fill('9375550100');
  // The second checkbox works while the first is being saved.
  const emails = page.getByRole('checkbox', { name: /send me emails/ });
  await ask('web', '/demo/next?on=PUT /api/profiles&delay=1000');
  await sms.click();
  await emails.click();
  await expect(shown(page, 'Account information saved successfully')).toBeVisible();
  await button(page, 'OK').click();
  await page.reload();
  await expect(sms).toBeChecked();
  await expect(emails).not.toBeChecked();

  const card = button(page, 'Remove saved Gift card 0000');
  await card.click();
  await expect(button(page, 'Remove')).toBeVisible();
  await context.setOffline(true);
  await button(page, 'Remove').click();
  await expect(shown(page, 'Check your connection, then try again.')).toBeVisible();
  await context.setOffline(false);
  await card.click();
  await button(page, 'Remove').click();
  await expect(card).toBeHidden();

  await button(page, 'Log Out').click();
  await button(page, 'Yes').click();
  await expect(page).not.toHaveURL(/account/);
  expect(await page.content()).not.toMatch(/Oak Ave|4242|ann@example/);
});
