import { expect } from '@playwright/test';
import { SALAD, addProduct, bagButton, button, expectAccessible, fillGuest, startOrder, test } from '../guest';
import { onPhone } from '../phone';

test('the restaurant sees a guest come as soon as she allows it', async ({ page }) => {
  const phone = await onPhone(page, 'ios', {
    'Geolocation.checkPermissions': { location: 'denied' },
    'NativeSettings.open': { status: true },
  });
  await page.goto('/');
  await page.getByText('Continue as Guest').click();
  await page.getByRole('tab', { name: 'Order' }).click();
  await startOrder(page);
  await addProduct(page, SALAD);
  await bagButton(page).click();
  await button(page, 'Checkout').click();
  await fillGuest(page);
  await page.getByText('Pay In Store').click();
  await button(page, 'Place Order').click();

  await button(page, 'Share Precise Location').click();
  await expect.poll(() => phone.calls('NativeSettings.open')).toHaveLength(1);
  expect(await phone.calls('Radar.startTrip')).toEqual([]);
  await phone.answer({ 'Geolocation.checkPermissions': { location: 'granted' } });
  await phone.comeBack();
  await expect(button(page, 'Location Shared')).toBeDisabled();
  await expectAccessible(page, 'the confirmation with a shared location');

  await phone.comeBack();
  const trips = await phone.calls('Radar.startTrip');
  expect(trips).toEqual([
    expect.objectContaining({ tripOptions: expect.objectContaining({ destinationGeofenceExternalId: '7101' }) }),
  ]);
});
