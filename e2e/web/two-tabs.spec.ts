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

test('a guest who starts another bag in a second tab while paying gets the order and keeps the new bag', async ({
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
  await button(other, 'Continue').click(); // an alert says that the stored bag was already ordered
  await startOrder(other);
  await addProduct(other, SALAD);
  await page.bringToFront();
  answer();
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  expect((await confirmedOrder(page)).id).toBe((await order())?.id);
  for (const tab of [page, other]) await expect(bagButton(tab)).toHaveAccessibleName(/1 item$/);
});
