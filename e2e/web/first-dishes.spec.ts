import { expect, type Page } from '@playwright/test';
import { APP_SCRIPTS, SALAD, bagButton, button, expectAccessible, holdRequests, test } from '../guest';

const MENU = '/location/main-street/menu/salads-bowls';

/** A dish before the menu of the app is there. The app's own cards have a button. */
const earlyDish = (page: Page) => page.getByRole('link', { name: SALAD.product });
const title = (page: Page) => page.getByRole('heading', { name: SALAD.product, level: 1 });

/** The texts of the first dishes and of the description above them, each with its place. */
const firstDishes = (page: Page) =>
  page
    .locator('.page:visible')
    .evaluate((menu) =>
      [...menu.querySelectorAll<HTMLElement>('section:not(.featured) > .about, .product-card > :is(h2, h3, p, .btn)')]
        .slice(0, 13)
        .map((part) => ({ text: part.innerText.trim(), box: part.getBoundingClientRect().toJSON() })),
    );

for (const size of [
  { width: 390, height: 844 },
  { width: 1280, height: 800 },
]) {
  test(`a tap on a dish while the app is starting, ${size.width} px wide`, async ({ page }) => {
    await page.setViewportSize(size);
    const letGo = await holdRequests(page, APP_SCRIPTS);
    await page.goto(MENU, { waitUntil: 'commit' });
    await expect(earlyDish(page)).toBeVisible();
    await expectAccessible(page, 'the menu before the app has started');
    const dishes = await firstDishes(page);
    await earlyDish(page).click();
    await expect(earlyDish(page).locator('[aria-busy=true]')).toHaveText('Order');
    letGo();
    await expect(title(page)).toBeFocused();
    await page.goBack();
    await expect(button(page, `Order ${SALAD.product}`)).toBeVisible();
    // Otherwise the card under the mouse would be raised.
    await page.mouse.move(0, 0);
    const near = (size: number) => expect.closeTo(size, 0);
    const same = dishes.map(({ text, box }) => ({
      text,
      box: expect.objectContaining({
        x: near(box.x),
        y: near(box.y),
        width: near(box.width),
        height: near(box.height),
      }),
    }));
    await expect.poll(() => firstDishes(page)).toEqual(same);
  });
}

test('the first dishes stay, and can be tapped, until the bag of the last visit is loaded', async ({ page }) => {
  await page.goto(MENU);
  await expect(button(page, `Order ${SALAD.product}`)).toBeVisible();
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain('vendorid');
  const letGo = await holdRequests(page, /\/olo\/baskets\//);
  await page.reload({ waitUntil: 'commit' });
  await expect(bagButton(page)).toBeVisible();
  // The app's header is there, and its page isn't. A tap still reaches the dish.
  const tapped = await earlyDish(page)
    .first()
    .evaluate((dish) => {
      const { x, y } = dish.getBoundingClientRect();
      return document.elementFromPoint(x + 50, y + 50)?.closest('a')?.innerText;
    });
  expect(tapped).toContain(SALAD.product);
  await expect(page.locator('#outline')).toHaveCount(0);
  await earlyDish(page).click();
  letGo();
  await expect(title(page)).toBeVisible();
  await page.goBack();
  await expect(button(page, `Order ${SALAD.product}`)).toBeVisible();
});
