import { expect } from '@playwright/test';
import { button, shown, test } from '../guest';

// In a narrow window, only a few cards are drawn at first.
test.use({ viewport: { width: 390, height: 844 } });

test('each category opens at its top, and Back restores the previous one with its scroll position', async ({
  page,
}) => {
  await page.goto('/location/main-street/menu/burgers');
  const link = (name: string) => page.getByRole('link', { name, exact: true });
  const top = async () => (await page.getByRole('heading', { name: 'Menu', exact: true }).boundingBox())?.y ?? NaN;
  await expect(button(page, /^Order Maple Classic$/)).toBeVisible();
  await expect(page.locator('#outline')).toHaveCount(0);
  // Before the last card is there, the page may be too short for this distance.
  await expect(button(page, 'Order The Unwrapped')).toBeVisible();
  const start = await top();
  await shown(page, 'Burgers').hover();
  await page.mouse.wheel(0, 500);
  await expect.poll(top).toBe(start - 500);

  // A click without scrolling, as by a screen reader.
  await link('Sandwiches').dispatchEvent('click');
  await expect(link('Sandwiches')).toHaveAttribute('aria-current', 'true');
  await expect(link('Sandwiches')).toBeFocused();
  await expect(button(page, /^Order Maple Classic$/)).toHaveCount(0);
  await expect.poll(top).toBe(start);

  await page.goBack();
  await expect(page).toHaveURL(/\/burgers$/);
  await expect(button(page, /^Order Maple Classic$/)).toBeVisible();
  await expect.poll(top).toBe(start - 500);

  await button(page, 'Search the Menu').click();
  await page.goForward();
  await expect(link('Sandwiches')).toHaveAttribute('aria-current', 'true');
});
