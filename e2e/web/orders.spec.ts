import { expect, type Page } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  expectAccessible,
  newMember,
  passTimeUntil,
  reloadWhilePaying,
  shown,
  signIn,
  startOrder,
  test,
} from '../guest';
import { ask, type PlacedOrder } from '../platform';

const arrivalsOf = async (id: string) =>
  (await ask<PlacedOrder[]>('web', '/demo/orders?all')).find((order) => order.id === id)?.arrivals;

const recent = (page: Page, name: string) => page.locator('app-custom-recent-order-card', { hasText: name });
const favorites = (page: Page, name: string) => page.locator('app-custom-favorite-order-card', { hasText: name });

test('a member views an order, saves it as a favorite and puts its food into the bag again', async ({ page }) => {
  await page.goto('/account/login');
  await signIn(page, await newMember());
  await page.goto('/order/recent');
  await expect(page.getByText('Recent Orders')).toBeVisible();
  await expectAccessible(page, "a member's orders");

  const order = recent(page, 'Tender Plate');
  await order.getByRole('button', { name: /view your order/ }).click();
  await expect(shown(page, /Scheduled \d/)).toBeVisible();
  await expectAccessible(page, 'the details of an order');
  await button(page, 'Close').click();
  await expect(shown(page, /Scheduled \d/)).toBeHidden();

  // Other favorites with this name stay when the new one is removed.
  const sameName = favorites(page, 'Movie night');
  await expect(sameName).toHaveCount(2);
  await order.getByRole('button', { name: /favorite/ }).click();
  await page.getByLabel('Name Your Favorite').fill('Movie night');
  await button(page, 'Make Favorite').click();
  await expect(sameName).toHaveCount(3);
  const added = sameName.first();
  await expect(added).toBeInViewport();
  await added.getByRole('button', { name: /remove/ }).click();
  await button(page, 'Remove').click();
  await expect(sameName).toHaveCount(2);
  await expect(sameName.filter({ hasText: '+ 1 more item' })).toHaveCount(2);

  await order.getByRole('button', { name: /reorder/ }).click();
  await expect(page).toHaveURL(/\/order\/my-bag$/);
  await expect(shown(page, 'Tender Plate')).toBeVisible();

  await page.goBack();
  await favorites(page, 'Sunday walk').getByRole('button', { name: /view/i }).click();
  await button(page, /unfavorite Sunday walk/).click();
  await expect(button(page, 'Remove')).toBeVisible();
  // Closes the question and the details at the same moment. Screen readers must then find the page, like `button()`.
  await page.goForward();
  await expect(button(page, 'Checkout')).toBeVisible();
  await page.goBack();
  await favorites(page, 'Sunday walk')
    .getByRole('button', { name: /reorder/i })
    .click();
  await button(page, 'Never mind').click();
  await expect(page).toHaveURL(/\/order\/recent$/);
  await favorites(page, 'Sunday walk')
    .getByRole('button', { name: /reorder/i })
    .click();
  await button(page, 'Yes, do it!').click();
  await expect(shown(page, /unavailable: Iced Tea/)).toBeVisible();
  await button(page, 'Yes').click();
  await expect(page).toHaveURL(/\/order\/my-bag$/);
  await expect(shown(page, 'Maple Cone')).toBeVisible();
});

test('a member who reloads the checkout before the platform has created the order sees it later', async ({ page }) => {
  await page.goto('/account/login');
  await signIn(page, await newMember());
  await startOrder(page);
  await addProduct(page, SALAD);
  await bagButton(page).click();
  await button(page, 'Checkout').click();
  const { order, create } = await reloadWhilePaying(page);
  await expect(shown(page, /Your order is not placed yet/)).toBeVisible();
  await expect(button(page, 'Place Order')).toBeEnabled();

  create();
  await passTimeUntil(page, () => expect(page).toHaveURL(/\/order\/confirmation$/, { timeout: 5000 }));
  await expect(shown(page, 'Thank you, Ann!')).toBeVisible();
  await expect.poll(async () => (await order())?.status).toBe('In Progress');
});

test('the link in an e-mail reports the guest’s arrival, only once', async ({ page, context }) => {
  const arrive = () => page.goto('/order/arrival/o-2');
  await page.goto('/order/recent');
  await expect(page.getByText('Ah, nothing here yet!')).toBeVisible();

  await context.route(/\/olo\/orders\/o-2/, (route) => route.abort());
  await arrive();
  await expect(page.getByText('Please Give Us A Call').first()).toBeVisible();
  expect(await arrivalsOf('o-2')).toBe(0);

  await context.unroute(/\/olo\/orders\/o-2/);
  await button(page, 'Try Again').click();
  await expect(page.getByText('You are checked-in!')).toBeVisible();
  await expectAccessible(page, 'the arrival');
  await arrive();
  await expect(page.getByText('You are checked-in!')).toBeVisible();
  expect(await arrivalsOf('o-2')).toBe(1);
});
