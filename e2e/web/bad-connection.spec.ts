import { expect } from '@playwright/test';
import { SALAD, addProduct, button, shown, startOrder, test } from '../guest';

test('a bag from last time is not called empty before anybody knows what is in it', async ({ page }) => {
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);

  // Only the price of a bag is kept on the device: until its lines come, it is neither filled nor empty.
  await page.route('**/olo/baskets/**', (route) => route.abort());
  await page.goto('/order/my-bag');
  const again = button(page, 'Try Again');
  await expect(again).toBeVisible();
  await expect(page.getByText('Your Bag is Empty')).toHaveCount(0);
  await page.unroute('**/olo/baskets/**');
  await again.click();
  await expect(shown(page, SALAD.product)).toBeVisible();
});
