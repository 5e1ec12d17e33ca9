import { expect } from '@playwright/test';
import { button, expectAccessible, test } from '../guest';
import { simulatePhone } from '../phone';

test('a guest who refused to share the location can allow it in the phone’s settings', async ({ page }) => {
  const phone = await simulatePhone(page, 'ios', {
    'Geolocation.checkPermissions': { location: 'denied' },
    'NativeSettings.open': { status: true },
  });
  await page.goto('/');
  const locate = button(page, 'Enable Location Services');
  const question = page.getByRole('alertdialog', { name: 'Open In Settings?' });

  await locate.click();
  await expectAccessible(page, 'the question');
  await button(page, 'No').click();
  await expect(question).toHaveCount(0);
  expect(await phone.calls('NativeSettings.open')).toEqual([]);

  await locate.click();
  await button(page, 'Yes').click();
  await expect.poll(() => phone.calls('NativeSettings.open')).toHaveLength(1);
  await phone.answer({ 'Geolocation.checkPermissions': { location: 'granted' } });
  await phone.returnToApp();
  await expect(button(page, 'Location Services Enabled')).toBeDisabled();
});
