import { expect } from '@playwright/test';
import {
  SALAD,
  START_ORDER,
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
import { placedOrders } from '../platform';

test('a guest orders for pickup as soon as possible', async ({ page }) => {
  await page.goto('/');
  await expect(page.getByRole('heading', { name: 'Start Your Order To' })).toBeVisible();
  await expect(button(page, 'Pick Up')).toHaveAttribute('aria-pressed', 'true');

  await search(page, 'Dayton');
  await expect(button(page, START_ORDER)).toBeVisible();
  await expectAccessible(page, 'the finder');

  await button(page, START_ORDER).click();
  await expect(page).toHaveURL(/\/location\/main-street\/menu\/.+/);
  await expect(page.getByRole('heading', { name: 'Menu', exact: true })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Combos', exact: true })).toHaveAttribute('aria-current', 'true');
  await expectAccessible(page, 'the menu');

  await addProduct(page, SALAD);
  await expect(page).toHaveURL(/\/menu\/salads-bowls$/);
  await expect(bagButton(page)).toHaveText('1');
  await bagButton(page).click();

  await expect(page).toHaveURL(/\/order\/my-bag$/);
  await expect(page.getByRole('heading', { name: 'Your Bag' })).toBeVisible();
  await expect(shown(page, 'Qty: 1')).toBeVisible();
  await expect(button(page, 'Takeout, selected')).toBeVisible();
  await expect(page.getByRole('radio', { name: 'ASAP' }).filter({ visible: true })).toBeChecked();
  await expect(shown(page, 'Order Total')).toBeVisible();
  await expectAccessible(page, 'the bag');
  await button(page, 'Checkout').click();

  await expect(page).toHaveURL(/\/order\/checkout$/);
  const placeOrder = button(page, 'Place Order');
  await expect(placeOrder).toBeDisabled();
  await fillGuest(page);
  await page.getByText('Pay In Store').click();
  await expect(placeOrder).toBeEnabled();
  await expectAccessible(page, 'the checkout');
  await placeOrder.dblclick();

  await expect(page).toHaveURL(/\/order\/confirmation$/);
  for (const text of ['Thank you!', 'Estimated Ready Time:', 'Pick Up Location:'])
    await expect(page.getByText(text)).toBeVisible();
  const { id, basketid: basket } = await confirmedOrder(page);
  await expectAccessible(page, 'the confirmation');

  await page.reload();
  expect((await confirmedOrder(page)).id).toBe(id);
  await expect(bagButton(page)).toHaveText('');
  const orders = await placedOrders('web');
  expect(orders.filter(({ basketid }) => basketid === basket)).toHaveLength(1);
});
