import { expect } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  confirmedOrder,
  goToCheckout,
  holdOrder,
  search,
  shown,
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

test('a guest who changes and moves the bag in a second tab checks it, and keeps the chosen payment', async ({
  page,
  context,
}) => {
  await page.goto('/');
  await goToCheckout(page);
  await page.getByText('Pay In Store').click();

  const other = await context.newPage();
  await other.goto('/order/my-bag');
  await button(other, /Increase/).click();
  await expect(shown(other, '$14.98')).toBeVisible();
  await other.goto('/');
  await search(other, 'Dayton');
  await button(other, 'Start Order at Riverside').click();
  await expect(other).toHaveURL(/riverside/);

  await page.bringToFront();
  await button(page, 'Place Order').click();
  await expect(shown(page, /Your bag is now at Riverside, and your total is \$18.35/)).toBeVisible();
  await expect(shown(page, 'Qty: 2')).toBeVisible();
  await expect(page.getByRole('checkbox', { name: 'Pay In Store' })).toBeChecked();
  await page.clock.runFor('00:01'); // to read the total
  await button(page, 'Place Order').click();
  await expect(page).toHaveURL(/\/order\/confirmation$/);
  expect(await confirmedOrder(page)).toMatchObject({ vendorid: 102, total: 18.35 });
});
