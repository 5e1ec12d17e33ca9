import { expect } from '@playwright/test';
import { button, tabBar, test } from '../guest';
import { simulatePhone } from '../phone';

test('a guest who dismissed Android’s prompt for messages can allow them in the phone’s settings', async ({ page }) => {
  const phone = await simulatePhone(page, 'android', {
    'Geolocation.checkPermissions': { location: 'denied' },
    'Geolocation.requestPermissions': { location: 'denied' },
    'PushNotifications.checkPermissions': { receive: 'prompt' },
    'PushNotifications.requestPermissions': { receive: 'prompt' },
    'NativeSettings.open': { status: true },
  });
  await page.goto('/');
  await page.getByText('Continue as Guest').click();
  await tabBar(page).filter({ hasText: 'Order' }).click();
  await button(page, 'Deny').click();
  await expect(page.getByText("It looks like you've denied notification services already.")).toBeVisible();
  expect(await phone.calls('PushNotifications.requestPermissions')).toHaveLength(1);
  await button(page, 'Yes').click();
  await expect.poll(() => phone.calls('NativeSettings.open')).toMatchObject([{ optionAndroid: 'app_notification' }]);
});
