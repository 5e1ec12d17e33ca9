import { expect } from '@playwright/test';
import { startOrder, tabBar, test } from '../guest';
import { beginAsGuest, simulatePhone } from '../phone';

test('the phone’s back button closes the drawer first, then leaves the page', async ({ page }) => {
  await simulatePhone(page, 'android', {
    'Geolocation.checkPermissions': { location: 'granted' },
    'Geolocation.getCurrentPosition': { coords: { latitude: 39.9612, longitude: -82.9988 } },
  });
  const goBack = () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
  await beginAsGuest(page);
  await startOrder(page);
  await expect(page).toHaveURL(/\/menu\/combos$/);
  await tabBar(page).filter({ hasText: 'Account' }).click();
  const drawer = page.getByRole('link', { name: 'Sign In' });
  await expect(drawer).toBeVisible();
  await goBack();
  await expect(drawer).toBeHidden();
  await goBack();
  await expect(page).toHaveURL(/\/location$/);
});
