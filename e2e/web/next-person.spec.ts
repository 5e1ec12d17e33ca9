import { expect } from '@playwright/test';
import { SALAD, addProduct, bagButton, button, holdOrder, newMember, shown, signIn, startOrder, test } from '../guest';

test('a sign-out without a connection removes the member’s data, and the next sign-in restores the bag', async ({
  page,
  context,
}) => {
  const ann = await newMember();
  await page.goto('/account/login');
  await signIn(page, ann);
  await startOrder(page);
  await addProduct(page, SALAD);
  const [street, other] = ['12 Oak Ave,', await context.newPage()];
  await other.goto('/account/settings');
  await expect(shown(other, street)).toBeVisible();
  await other.evaluate(() => dispatchEvent(new Event('blur')));
  // The first page stays in the document, hidden behind the second.
  for (const [link, heading] of [
    ['Recent and Favorite Orders', 'Recent Orders'],
    ['Account Details', 'Account Details'],
  ]) {
    await shown(page, 'Hi, Ann').click();
    await page.getByRole('link', { name: link }).click();
    await expect(page.getByRole('heading', { name: heading })).toBeVisible();
  }
  await expect(shown(page, street)).toBeVisible();

  await button(page, 'Log Out').click();
  await expect(button(page, 'Yes')).toBeVisible();
  await context.setOffline(true);
  await button(page, 'Yes').click();
  for (const tab of [page, other]) {
    const kept = async () =>
      (await tab.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }, document.cookie]))) +
      (await tab.content());
    await expect.poll(kept).not.toMatch(new RegExp(`Oak Ave|4242|${ann}|\\bAnn\\b|refreshToken":"`));
  }
  await context.setOffline(false);

  // The menu gives the guest an empty bag.
  await page.goto('/location/riverside/menu');
  await expect(shown(page, /48 Riverside Dr/)).toBeVisible();
  await page.goto('/account/login');
  await signIn(page, ann);
  await expect(bagButton(page)).toContainText('1');
});

test('an order is prepared even if the member signs out during the payment and the response is lost', async ({
  page,
}) => {
  await page.goto('/account/login');
  await signIn(page, await newMember());
  await startOrder(page);
  await addProduct(page, SALAD);
  await bagButton(page).click();
  await button(page, 'Checkout').click();

  const { arrived, order, lose } = await holdOrder(page);
  await button(page, 'Place Order').click();
  await arrived();
  await shown(page, 'Hi, Ann').click();
  await button(page, 'Log Out').click();
  await page.locator('ion-modal').getByRole('button', { name: 'Log Out' }).click();
  await expect(button(page, 'Sign In')).toBeVisible();
  lose();
  await expect.poll(async () => (await order())?.status).toBe('In Progress');
});
