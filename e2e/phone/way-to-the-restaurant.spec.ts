import { expect } from '@playwright/test';
import { button, expectAccessible, goToCheckout, test } from '../guest';
import { beginAsGuest, closeReview, simulatePhone } from '../phone';

test('the restaurant can follow the guest’s trip as soon as the guest allows it', async ({ page }) => {
  const phone = await simulatePhone(page, 'ios', {
    'Geolocation.checkPermissions': { location: 'granted' },
    'Geolocation.getCurrentPosition': { coords: { latitude: 39.9612, longitude: -82.9988 } },
    'NativeSettings.open': { status: true },
  });
  await beginAsGuest(page);
  await goToCheckout(page);
  await page.getByText('Pay In Store').click();
  await phone.answer({ 'Geolocation.checkPermissions': { location: 'denied' } });
  await button(page, 'Place Order').click();
  await closeReview(page);

  await button(page, 'Share Precise Location').click();
  await expect.poll(() => phone.calls('NativeSettings.open')).toHaveLength(1);
  expect(await phone.calls('Radar.startTrip')).toEqual([]);
  await phone.answer({ 'Geolocation.checkPermissions': { location: 'granted' } });
  await phone.returnToApp();
  await expect(button(page, 'Location Shared')).toBeDisabled();
  await expectAccessible(page, 'the confirmation with a shared location');

  await phone.returnToApp();
  const [trip, ...others] = await phone.calls('Radar.startTrip');
  expect(trip).toMatchObject({ options: { tripOptions: { destinationGeofenceExternalId: '7101' } } });
  expect(others).toEqual([]);
});
