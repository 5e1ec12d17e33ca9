import { expect } from '@playwright/test';
import { startOrder, test } from '../guest';

const ends = (path: string) => new RegExp(`localhost:3000${path}$`);

test('a URL whose page can’t be shown opens the nearest one that can', async ({ page }) => {
  for (const [opened, shown] of [
    ['/order/my-bag', '/'],
    ['/order/checkout', '/'],
    ['/nowhere', '/not-found'],
    ['/account', '/not-found'],
  ]) {
    await page.goto(opened);
    await expect(page, opened).toHaveURL(ends(shown));
  }

  await page.goto('/');
  await startOrder(page);
  const firstCategory = /\/location\/main-street\/menu\/.+/;
  await expect(page).toHaveURL(firstCategory);
  for (const [opened, shown] of [
    ['/order/checkout', ends('/order/my-bag')],
    ['/menu', firstCategory],
    ['/menu/burgers/maple-classic', ends('/location/main-street/menu/burgers/maple-classic')],
  ] as const) {
    await page.goto(opened);
    await expect(page, opened).toHaveURL(shown);
  }
});
