import { expect } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  confirmedOrder,
  expectAccessible,
  fillGuest,
  search,
  shown,
  test,
} from '../guest';
import { ask } from '../platform';

const ADDRESS = '18 Orchard Lane, Columbus';

test('a guest has food delivered and pays by card', async ({ page }) => {
  await page.goto('/');
  await button(page, 'Delivery').click();
  await expect(page.getByText('Where do you want your order delivered?')).toBeVisible();
  await search(page, 'Oak Ave, Dayton');
  await expect(page.getByText('Invalid Address!')).toBeVisible();
  await page.keyboard.press('Escape');
  await search(page, ADDRESS);

  await expect(page).toHaveURL(/\/location\/north-side\/menu/);
  await addProduct(page, SALAD);
  await addProduct(page, { category: 'Salads & Bowls', product: 'Farmhouse Salad', choice: 'Maple Vinaigrette' });
  await bagButton(page).click();
  for (const text of [/18 Orchard Lane/, 'Want to pick up your order instead?', 'Delivery Fee'])
    await expect(shown(page, text)).toBeVisible();
  await expect(button(page, '20%')).toHaveAttribute('aria-pressed', 'true');
  await expect(page.getByText('Choose Pick Up Type')).toHaveCount(0);
  await button(page, 'Checkout').click();

  await expect(page.getByText('Leave Instructions for Your Driver')).toBeVisible();
  await fillGuest(page);
  await page.getByLabel(/Special Instructions/).fill('Ring twice');
  await page.getByRole('textbox', { name: 'Card number' }).fill('4111111111111111');
  await page.getByRole('textbox', { name: 'Security code' }).fill('123');
  await page.getByLabel(/expiration date/).fill('12/29');
  await page.getByLabel(/postal code/).fill('43201');
  await expectAccessible(page, 'the checkout with a card');
  await button(page, 'Place Order').click();

  for (const text of ['Thank you!', /Estimated Delivery Time/, 'Delivery Address:'])
    await expect(page.getByText(text)).toBeVisible();
  const { id } = await confirmedOrder(page);
  const order = await ask<{ deliveryaddress: object }>('web', `/api/olo/orders/${id}`);
  expect(order.deliveryaddress).toMatchObject({ specialinstructions: 'Ring twice' });
});
