import { expect, type Page } from '@playwright/test';
import { addProduct, bagButton, button, expectAccessible, SALAD, shown, startOrder, test } from '../guest';

const PASSWORD = 'Demo1234!';

async function signIn(page: Page, name: string) {
  await page.goto('/account/login');
  await page.getByLabel('Email').fill(`${name}@example.com`);
  await page.getByRole('textbox', { name: 'Password' }).fill(PASSWORD);
  await button(page, 'LogIn').click();
}

const promptOn = (page: Page) => page.locator('app-custom-complete-profile');
const greeting = (page: Page, name: string) => page.locator('app-custom-navbar').getByText(`Hi, ${name}`).first();

test('an unconfirmed member enters a wrong code, requests another one and signs in with the right one', async ({
  page,
}) => {
  await signIn(page, 'unconfirmed');
  const dialog = promptOn(page);
  const resend = dialog.getByRole('button', { name: 'Resend code' });
  await expect(dialog).toContainText('sent to unconfirmed@example.com.');
  await expect(resend).toBeHidden();
  await expectAccessible(page, 'the code prompt');

  await dialog.getByLabel('confirmation code').fill('111111');
  await button(page, 'Submit').click();
  await expect(shown(page, /Invalid verification code/)).toBeVisible();
  await button(page, 'OK').click();

  await page.clock.runFor(10_000);
  await resend.click();
  await expect(dialog).toContainText('Code sent.');
  await page.clock.runFor(30_000);
  await expect(resend).toBeVisible();

  await dialog.getByLabel('confirmation code').fill('123 456');
  await button(page, 'Submit').click();
  await expect(shown(page, 'Account Created!')).toBeVisible();
  await expect(dialog).toBeHidden();
  await button(page, 'Start Order').click();
  await expect(greeting(page, 'Una')).toBeVisible();
  await expect(page).not.toHaveURL(/account/);
});

test('a member without zip code and phone number completes the profile once', async ({ page }) => {
  await signIn(page, 'new');
  const dialog = promptOn(page);
  const phone = dialog.getByLabel('Mobile Phone');
  await dialog.getByLabel('ZIP Code').fill('45402');
  await phone.pressSequentially('93755501');
  await expect(dialog).not.toContainText('must be 10 numbers');
  await dialog.getByRole('checkbox').check();
  await expect(dialog).toContainText('Mobile Phone must be 10 numbers.');
  await expectAccessible(page, 'the profile prompt');
  await expect(button(page, 'Complete Profile')).toBeDisabled();
  await phone.fill('9375550188');
  await button(page, 'Complete Profile').click();
  await button(page, 'Start Order').click();
  await expect(dialog).toBeHidden();

  await page.reload();
  await expect(greeting(page, 'Noa')).toBeVisible();
  await expect(dialog).toBeHidden();
});

test('a member who refuses the terms is signed out, after a warning that the bag will be emptied', async ({ page }) => {
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);
  await signIn(page, 'terms');
  const refuse = button(page, 'Continue as Guest');
  await refuse.click();
  await button(page, 'Cancel').click();
  await expect(greeting(page, 'Tess')).toBeVisible();
  await refuse.click();
  await button(page, 'Empty Bag').click();
  await expect(refuse).toBeHidden();
  await expect(shown(page, 'Sign In')).toBeVisible();
  await expect(bagButton(page).locator('.counter')).toBeHidden();
});
