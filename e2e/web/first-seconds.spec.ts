import { expect, type Page } from '@playwright/test';
import { APP_SCRIPTS, button, expectAccessible, holdRequests, shown, test } from '../guest';

const field = (page: Page) => page.getByLabel('Search Using Street, City and Zip Code');

const isLate = !!process.env['LATENCY'];
const NEEDS_SCRIPT = 'The first script, which handles the search, must be there.';

test('the guest types a place while the app is starting', async ({ page }) => {
  const letGo = await holdRequests(page, APP_SCRIPTS);
  await page.goto('/', { waitUntil: 'commit' });
  await field(page).click();
  await expectAccessible(page, 'the page before the app has started');
  await page.keyboard.type('D!');
  await page.keyboard.press('ArrowLeft');
  letGo();
  // Some of these letters get into the first field, and the others into the app's.
  const letters = `ayton${'0123456789'.repeat(5)}`;
  await page.keyboard.type(letters, { delay: 25 });
  await expect(page.locator('#outline')).toHaveCount(0);
  await expect(field(page)).toHaveValue(`D${letters}!`);
  await expect(field(page)).toBeFocused();
  await field(page).fill('Dayton');
  await expect(button(page, /^Dayton/)).toBeVisible();
});

test('Enter finds the restaurants as soon as the app has started', async ({ page }) => {
  test.skip(isLate, NEEDS_SCRIPT);
  const letGo = await holdRequests(page, APP_SCRIPTS);
  await page.goto('/', { waitUntil: 'commit' });
  await field(page).fill('Dayton');
  await field(page).press('Enter');
  letGo();
  await expect(button(page, 'Start Order at Main Street')).toBeVisible();
  await expect(shown(page, /^Dayton, OH/)).toBeVisible();
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });

  test('a tap on the search button does the same as Enter', async ({ page }) => {
    test.skip(isLate, NEEDS_SCRIPT);
    const letGo = await holdRequests(page, APP_SCRIPTS);
    await page.goto('/', { waitUntil: 'commit' });
    await field(page).tap();
    await page.keyboard.type('Dayton');
    await button(page, 'Start search').tap();
    letGo();
    await expect(page.locator('#outline')).toHaveCount(0);
    await expect(field(page)).toHaveValue(/^Dayton, OH/);
    await expect(button(page, 'Start search')).toBeFocused();
  });
});
