import { expect, type Page } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  confirmedOrder,
  finalTotal,
  newMember,
  orderTotal,
  shown,
  signIn,
  startOrder,
  test,
} from '../guest';

const OFFER = '10% Off Everything';
const link = '/order/my-bag/510';
const bill = (page: Page) => page.locator('app-cost-summary').filter({ visible: true });

test('an offer from a link lowers the charged total, and does not return after it was removed', async ({ page }) => {
  await page.goto('/account/login');
  await signIn(page, await newMember());
  await startOrder(page);
  await addProduct(page, SALAD);
  await bagButton(page).click();
  const full = await finalTotal(page);

  await page.goto(link);
  await expect(shown(page, 'Available Rewards and Offers')).toBeVisible();
  await expect(shown(page, /Your offer was added successfully!/)).toBeVisible();
  await expect(bill(page)).toContainText(`${OFFER} Offer`);
  await page.reload();
  await expect(button(page, `Remove ${OFFER} Offer`)).toBeVisible();
  await expect(bill(page)).toContainText(`${OFFER} Offer`);

  // The bag accepts one offer only, and a reload or Back doesn't restore a removed one.
  await button(page, 'Redeem Free Fries').click();
  await expect(page.getByText('You can only redeem one Reward or Offer per order.')).toBeVisible();
  await button(page, 'Ok').click();
  await button(page, `Remove ${OFFER} Offer`).click();
  await expect(orderTotal(page)).toHaveText(full);
  await page.reload();
  await page.goBack();
  await page.goForward();
  await expect(button(page, `Redeem ${OFFER}`)).toBeVisible();
  await expect(orderTotal(page)).toHaveText(full);

  await button(page, `Redeem ${OFFER}`).click();
  await expect(orderTotal(page)).not.toHaveText(full);
  const price = await finalTotal(page);
  await button(page, 'Checkout').click();
  await expect(orderTotal(page)).toHaveText(price);
  await button(page, 'Place Order').click();
  await expect(shown(page, 'Thank you, Ann!')).toBeVisible();
  expect(`$${(await confirmedOrder(page)).total.toFixed(2)}`).toBe(price);
});

test('an offer from a link is applied after the sign-in and the first item', async ({ page }) => {
  const ann = await newMember();
  await page.goto('/');
  await startOrder(page);
  await expect(page).toHaveURL(/menu/);
  await page.goto('/order/my-bag?rewardFlowId=510');
  await page.getByRole('link', { name: 'Sign in to use this offer' }).click();
  await signIn(page, ann);
  await button(page, 'Add Item').click();
  await expect(page).toHaveURL(/menu/);
  await bagButton(page).click();
  await expect(shown(page, /add any missing items to your bag/)).toBeVisible();
  await page.reload();
  await page.getByRole('link', { name: 'Browse the Menu' }).click();
  await addProduct(page, SALAD);
  await bagButton(page).click();
  await expect(shown(page, /Your offer was added successfully!/)).toBeVisible();
  await expect(bill(page)).toContainText(`${OFFER} Offer`);
});
