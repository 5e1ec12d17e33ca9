import { expect, type Page } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  finalTotal,
  holdRequests,
  loseFiles,
  search,
  shown,
  startOrder,
  test,
} from '../guest';
import { ask, platformPort } from '../platform';

test('a stored bag is not shown as empty before its items are loaded', async ({ page }) => {
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);

  // The device stores a bag without its items.
  await page.route('**/olo/baskets/**', (route) => route.abort());
  await page.goto('/order/my-bag');
  const again = button(page, 'Try Again');
  await expect(again).toBeVisible();
  await expect(page.getByText('Your Bag is Empty')).toHaveCount(0);
  await page.unroute('**/olo/baskets/**');
  await again.click();
  await expect(shown(page, SALAD.product)).toBeVisible();
});

test('a guest who opens the bag while an item is being added sees a message, and stays there', async ({ page }) => {
  await page.goto('/');
  await startOrder(page);
  const isSent = page.waitForRequest(/\/products\/batch$/);
  const letGo = await holdRequests(page, /\/products\/batch$/);
  const added = addProduct(page, SALAD);
  await isSent;
  await bagButton(page).click();
  await expect(page.getByText('Your food is on its way into the bag')).toBeVisible();
  letGo();
  await added;
  await expect(shown(page, SALAD.product)).toBeVisible();
  await expect(page).toHaveURL(/\/order\/my-bag$/);
});

test('a tap on "Add to Bag" adds one item, although the browser sends the request twice', async ({ page }) => {
  await page.goto('/');
  await startOrder(page);
  await page.route('**/products/batch', async (route) => {
    await ask('web', `/demo/next?on=${new URL(route.request().url()).pathname}&drop=repeat`);
    await route.continue();
  });
  const added = page.waitForResponse((response) => response.url().endsWith('/products/batch') && response.ok());
  await addProduct(page, SALAD);
  const { basket } = (await (await added).json()) as { basket: { products: object[] } };
  expect(basket.products, 'lines after both requests').toHaveLength(2);

  await bagButton(page).click();
  await expect(bagButton(page)).toHaveAccessibleName(/1 item$/);
  await expect(page.getByText(SALAD.product).filter({ visible: true })).toHaveCount(1);
  // 7.49, plus 7.5 % tax and the suggested tip of 15 %.
  expect(await finalTotal(page)).toBe('$9.17');
});

test('a guest who chooses another address and goes on to the checkout at once orders for that address', async ({
  page,
}) => {
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);
  await page.goto('/order/action/delivery');
  const letGo = await holdRequests(page, /\/stores\/near/);
  await search(page, '26 Maple Ave, Dayton');
  await bagButton(page).click();
  await button(page, 'Checkout').click();
  await expect(button(page, 'Checkout')).toHaveAttribute('aria-busy', 'true');
  letGo();
  await expect(page.getByText('Leave Instructions for Your Driver')).toBeVisible();
  await expect(page.getByRole('link', { name: /26 Maple Ave/ })).toBeVisible();
});

/** Deletes the app's scripts until the page reloads. Returns a function that counts the reloads. */
async function release(page: Page) {
  let starts = 0;
  await page.route(/\.js(\?|$)/, (route) => (starts ? route.continue() : route.fulfill({ status: 404 })));
  page.on('request', (request) => (starts += Number(request.resourceType() === 'document')));
  return () => starts;
}

test('after a new release, a tap on "Order" opens the product', async ({ page }) => {
  await page.goto('/location/main-street/menu/salads-bowls');
  const order = button(page, `Order ${SALAD.product}`);
  await expect(order).toBeVisible();
  await release(page);
  await order.click();
  await expect(page.getByRole('heading', { name: SALAD.product, level: 1 })).toBeVisible();
});

test('after a new release, the app reloads on the wanted page and keeps the bag', async ({ page }) => {
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);

  const starts = await release(page);
  await button(page, 'Sign In').click();
  await page.getByRole('link', { name: 'Join Now' }).click();
  await expect(page.getByLabel('First Name')).toBeVisible();
  await expect(page).toHaveURL(/\/account\/signup$/);
  await expect(bagButton(page)).toHaveAccessibleName(/1 item$/);
  expect(starts()).toBe(1);
});

test('without a connection, a message explains why the menu does not open, and later it opens', async ({ page }) => {
  const codeOf = async (path: string): Promise<string[]> => {
    const answer = await fetch(`http://localhost:${platformPort('web')}${path}`);
    return (await answer.text()).match(/[\w-]+\.js/g) ?? [];
  };
  const ofFinder = await codeOf('/');
  const ofMenu = (await codeOf('/location/main-street/menu')).filter((file) => !ofFinder.includes(file));
  await loseFiles(page, new RegExp(`/(${ofMenu.join('|')})$`));

  await page.goto('/');
  await startOrder(page);
  await expect(page.getByRole('heading', { name: 'No Internet Connection' })).toBeVisible();
  await page.unrouteAll();
  await expect(page).toHaveURL(/\/location\/main-street\/menu\/.+/);
});
