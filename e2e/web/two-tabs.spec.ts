import { expect } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  confirmedOrder,
  goToCheckout,
  holdOrder,
  startOrder,
  test,
} from '../guest';

test('a guest who begins another bag in a second tab while paying has both, the order and the bag', async ({
  page,
  context,
}) => {
  await page.goto('/');
  await goToCheckout(page);
  await page.getByText('Pay In Store').click();
  const { arrived, order, answer } = await holdOrder(page);
  await button(page, 'Place Order').click();
  await arrived();

  const other = await context.newPage();
  await other.goto('/');
  await button(other, 'Continue').click(); // there is an order of the bag that this tab has found
  await startOrder(other);
  await addProduct(other, SALAD);
  await page.bringToFront();
  answer();
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  expect((await confirmedOrder(page)).id).toBe((await order())?.id);
  for (const tab of [page, other]) await expect(bagButton(tab)).toHaveAccessibleName(/1 item$/);
});
