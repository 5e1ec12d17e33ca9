import { expect } from '@playwright/test';
import { SALAD, addProduct, bagButton, button, shown, startOrder, test } from '../guest';

test('a tap on an option counts while the offer of a combo opens over it, and closes the offer', async ({ page }) => {
  await page.goto('/');
  await startOrder(page);
  await page.getByRole('link', { name: 'Burgers', exact: true }).filter({ visible: true }).click();
  // Taps in the first frame of the dialog, like a finger that was already on its way.
  const hit = page.evaluate(
    () =>
      new Promise((done) => {
        const tap = () => {
          const buttons = [...document.querySelectorAll('app-custom-image-right-pdp button')];
          const cheese = buttons.find((element) => element.textContent.trim().startsWith('Cheese'));
          const { x, y, width, height } = cheese!.getBoundingClientRect();
          const target = document.elementFromPoint(x + width / 2, y + height / 2);
          target?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
          done(cheese!.contains(target));
        };
        const options = { capture: true, once: true };
        document.addEventListener('ionModalWillPresent', () => requestAnimationFrame(tap), options);
      }),
  );
  await button(page, 'Order Smoky Bacon').click();
  expect(await hit).toBe(true);
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await expect(page.locator('ion-modal')).toContainText('Aged Cheddar');
});

test('suggestions wait while a list is open, because the browser would close it', async ({ page }) => {
  const suggestedProducts = [{ id: 1, name: 'Cookie', availability: { now: true } }];
  let answer!: () => void;
  const isListOpen = new Promise<void>((done) => (answer = done));
  await page.route('**/disruptive-cross-sell*', async (route) => {
    await isListOpen;
    await route.fulfill({ json: { suggestedProducts } });
  });
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);
  const suggested = page.waitForResponse(/disruptive-cross-sell/);
  await bagButton(page).click();
  await shown(page, 'Later').click();
  const times = page.getByLabel('Time').filter({ visible: true });
  await times.click();
  answer();
  await suggested;
  await page.waitForTimeout(2000); // otherwise, the suggestions open after a second
  await expect(times).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog', { name: 'Suggestions' })).toBeVisible();
});
