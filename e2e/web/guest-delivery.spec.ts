import { expect } from '@playwright/test';
import { addProduct, expectAccessible, fillGuest, search, test } from '../guest';

const ADDRESS = '18 Orchard Lane, Columbus';

test('a guest has food delivered and pays by card', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Delivery' }).click();
  await expect(page.getByText('Where do you want your order delivered?')).toBeVisible();
  await search(page, 'Oak Ave, Dayton');
  await expect(page.getByText('Invalid Address!')).toBeVisible();
  await page.keyboard.press('Escape');
  await search(page, ADDRESS);

  await expect(page).toHaveURL(/\/location\/north-side\/menu/);
  await addProduct(page, { category: 'Salads & Bowls', product: 'Maple Harvest Salad', choice: 'Maple Vinaigrette' });
  await addProduct(page, { category: 'Salads & Bowls', product: 'Farmhouse Salad', choice: 'Maple Vinaigrette' });
  await page.getByRole('link', { name: /navigate to bag/i }).click();
  await expect(
    page
      .getByText(/18 Orchard Lane/)
      .filter({ visible: true })
      .first(),
  ).toBeVisible();
  await expect(page.getByText('Want to pick up your order instead?').filter({ visible: true }).first()).toBeVisible();
  await expect(page.getByText('Delivery Fee').filter({ visible: true }).first()).toBeVisible();
  await page.getByRole('button', { name: 'Checkout' }).filter({ visible: true }).first().click();

  await expect(page.getByText('Leave Instructions for Your Driver')).toBeVisible();
  await fillGuest(page);
  await page.getByLabel(/Special Instructions/).fill('Ring twice');
  await page.getByRole('textbox', { name: 'Card number' }).fill('4111111111111111');
  await page.getByRole('textbox', { name: 'Security code' }).fill('123');
  await page.getByLabel(/expiration date/).fill('12/29');
  await page.getByLabel(/postal code/).fill('43201');
  await expectAccessible(page, 'the checkout with a card');
  await page.getByRole('button', { name: 'Place Order' }).filter({ visible: true }).click();

  await expect(page.getByText('Thank you!')).toBeVisible();
  await expect(page.getByText('Delivery Address:')).toBeVisible();
});
