import { expect, type Page } from '@playwright/test';
import { SALAD, addProduct, bagButton, button, fillGuest, startOrder, test } from '../guest';

type Entry = Record<string, unknown> & { event?: string };

const heard = (page: Page, events: string[]) =>
  page.evaluate(
    (wanted) =>
      (window as unknown as { dataLayer: Entry[] }).dataLayer.filter(({ event }) => wanted.includes(event ?? '')),
    events,
  );

test('the business hears of an order once', async ({ page, context }) => {
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);
  await bagButton(page).click();
  await button(page, 'Checkout').click();
  await fillGuest(page);
  await page.getByText('Pay In Store').click();
  const otherTab = await context.newPage();
  await otherTab.goto('/');
  await button(page, 'Place Order').dblclick();
  await expect(page.getByText('Thank you!')).toBeVisible();

  const item = { item_id: '1601', item_name: SALAD.product, price: 7.49, quantity: 1 };
  const money = { currency: 'USD', value: 7.49, items: [item] };
  const steps = ['add_to_cart', 'view_cart', 'begin_checkout', 'add_payment_info', 'purchase'];
  expect(await heard(page, steps)).toMatchObject(steps.map((event) => ({ event, ecommerce: money })));

  await page.reload();
  await expect(page.getByText('Thank you!')).toBeVisible();
  for (const tab of [page, otherTab]) {
    await expect.poll(() => heard(tab, ['page_view'])).toHaveLength(1);
    expect(await heard(tab, steps)).toEqual([]);
  }
});
