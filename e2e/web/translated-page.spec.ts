import { expect } from '@playwright/test';
import { SALAD, addProduct, bagButton, button, finalTotal, shown, startOrder, test } from '../guest';

test('while the browser translates the page, the guest reads what is in the bag', async ({ page }) => {
  await page.addInitScript(translate);
  await page.goto('/');
  await startOrder(page);
  await addProduct(page, SALAD);
  await bagButton(page).click();

  for (const amount of [2, 3]) {
    await button(page, /^Increase/).click();
    await expect(shown(page, `Qty: ${amount}`)).toBeVisible();
  }
  await button(page, '20%').click();
  await button(page, /^Curbside/).click();
  await button(page, /^Drive-Thru/).click();
  await expect(button(page, 'Drive-Thru, selected')).toBeVisible();
  const total = await finalTotal(page);
  const columns = page.locator('app-custom-bag').locator('.bag, .side');
  const texts = await columns.allInnerTexts();

  // Only a new page surely shows the current texts.
  await page.reload();
  expect(await finalTotal(page)).toBe(total);
  await expect.poll(() => columns.allInnerTexts()).toEqual(texts);
});

/** Runs in the page. Replaces each text node by another one in two `<font>` elements, as browsers do to translate a page. */
function translate() {
  const untranslated =
    '//text()[normalize-space() and not(ancestor::*[self::font or self::script or self::style or @translate="no"])]';
  new MutationObserver(() => {
    const found = document.evaluate(untranslated, document, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE);
    for (let i = 0; i < found.snapshotLength; i++) {
      const text = found.snapshotItem(i) as Text;
      const [outer, inner] = [document.createElement('font'), document.createElement('font')];
      outer.append(inner);
      inner.append(text.data);
      text.replaceWith(outer);
    }
  }).observe(document, { subtree: true, childList: true, characterData: true });
}
