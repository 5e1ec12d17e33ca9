import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Basket } from '../../../core/models/basket.model';
import { Order } from '../../../core/models/order.model';
import { User } from '../../../core/models/user.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { Radar, RadarReport, RadarUser } from '../../../core/native/radar.adapter';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { RadarService } from './radar.service';

const NOW = new Date('2026-12-22T17:00:00Z');
const ORDER = new Order({ oloid: '77' });
const RESTAURANT = { tag: 'onsite', externalId: '101' };

function setUp(isAvailable = true) {
  vi.useFakeTimers({ now: NOW });
  localStorage.setItem('extref', RESTAURANT.externalId);
  const reports = new Subject<RadarReport>();
  const locations = new Subject<{ user?: RadarUser }>();
  const trip = { externalId: '77', destinationGeofenceTag: 'onsite', destinationGeofenceExternalId: '101' };
  const phone = {
    nameUser: vi.fn(async () => undefined),
    startTrip: vi.fn(async () => ({ status: 'SUCCESS' })),
    completeTrip: vi.fn(async () => ({ trip })),
    cancelTrip: vi.fn(async () => ({ trip })),
    stopTracking: vi.fn(async () => undefined),
  };
  const resume = new Subject<void>();
  const mayLocate = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      { provide: Radar, useValue: { ...phone, isAvailable, reports, locations, errors: new Subject() } },
      { provide: AppLifecycle, useValue: { pause: new Subject(), resume } },
      { provide: NativeShellService, useValue: { mayLocate } },
    ],
  });
  const leave = async (geofence: typeof RESTAURANT) => {
    reports.next({ user: { trip }, events: [{ type: 'user.exited_geofence', geofence }] });
    await vi.advanceTimersByTimeAsync(0);
  };
  return { radar: TestBed.inject(RadarService), phone, locations, leave, resume, mayLocate };
}

test.each([
  [{ deliverymode: 'pickup', timemode: 'asap' }, true],
  [{ deliverymode: 'curbside', timemode: 'manualfire' }, true],
  [{ deliverymode: 'curbside', timemode: 'manualfire', timewanted: '20261222 18:00' }, false],
  [{ deliverymode: 'pickup', timemode: 'advance' }, false],
  [{ deliverymode: 'dispatch', timemode: 'asap' }, false],
  [{ deliverymode: 'delivery', timemode: 'asap' }, false],
] as const)('whether the guest starts the trip now: %o', (basket, expected) => {
  expect(setUp().radar.validBasketState(new Basket(basket as object))).toBe(expected);
});

test('a trip ends when the guest leaves the order’s restaurant, and does not start again', async () => {
  const { radar, phone, leave } = setUp();
  await radar.startTrip(ORDER);
  expect(phone.startTrip).toHaveBeenCalledWith(
    expect.objectContaining({
      externalId: '77',
      destinationGeofenceExternalId: '101',
      scheduledArrivalAt: new Date('2026-12-22T17:10:00Z'),
    }),
    expect.anything(),
    expect.anything(),
  );
  await leave({ ...RESTAURANT, externalId: '102' });
  await leave({ ...RESTAURANT, tag: 'car-park' });
  expect(radar.getTripInProgress()).toBe(true);

  await leave(RESTAURANT);
  expect(radar.getTripInProgress()).toBe(false);
  expect(radar.verifyNewOrder()).toBe(false);
  expect(phone.stopTracking).toHaveBeenCalledOnce();

  await radar.startTrip(ORDER);
  expect(phone.startTrip).toHaveBeenCalledOnce();
  const readytime = '20261222 12:40';
  await radar.startTrip(new Order({ oloid: '78', readytime, restaurant: { utcoffset: -5 } } as object));
  expect(phone.startTrip).toHaveBeenLastCalledWith(
    expect.objectContaining({ scheduledArrivalAt: new Date('2026-12-22T17:40:00Z') }),
    expect.anything(),
    expect.anything(),
  );
});

test('a trip that did not start can be started again', async () => {
  const { radar, phone } = setUp();
  phone.startTrip.mockRejectedValueOnce(new Error('offline'));
  await radar.startTrip(ORDER);
  expect([radar.getTripInProgress(), radar.verifyNewOrder()]).toEqual([false, true]);
  await radar.startTrip(ORDER);
  expect(radar.getTripInProgress()).toBe(true);
});

test('a trip continues while the app is closed, and does not start again with the app', async () => {
  const restart = async () => {
    TestBed.resetTestingModule();
    const next = setUp();
    await next.radar.initRadarService();
    return next;
  };
  await setUp().radar.startTrip(ORDER);
  const { radar, leave } = await restart();
  expect(radar.isOnWayTo(ORDER)).toBe(true);
  await leave(RESTAURANT);

  const later = await restart();
  expect(later.radar.isOnWayTo(ORDER)).toBe(false);
  await later.radar.startTrip(ORDER);
  expect(later.phone.startTrip).not.toHaveBeenCalled();
});

test('stops locating the guest after a trip, even if ending the trip failed', async () => {
  const { radar, phone, locations } = setUp();
  await radar.startTrip(ORDER);
  phone.cancelTrip.mockRejectedValue(new Error('offline'));
  await radar.cancelTrip();
  expect([radar.getTripInProgress(), radar.verifyNewOrder()]).toEqual([false, false]);
  expect(phone.stopTracking).toHaveBeenCalledTimes(1);
  locations.next({ user: {} });
  expect(phone.stopTracking).toHaveBeenCalledTimes(2);
});

test('sends the ids of members, not of guests, and nothing without the plug-in', async () => {
  const { radar, phone } = setUp();
  await radar.initRadarService(new User({ emailaddress: null }));
  expect(phone.nameUser).not.toHaveBeenCalled();
  await radar.initRadarService(new User({ emailaddress: 'ann@example.com' }));
  expect(phone.nameUser).toHaveBeenLastCalledWith({ brazeExternalId: 'ann@example.com' }, undefined);
  await radar.setExternalId('ann@example.com', 'mp1');
  expect(phone.nameUser).toHaveBeenLastCalledWith({ brazeExternalId: 'ann@example.com', mParticleId: 'mp1' }, 'mp1');

  TestBed.resetTestingModule();
  const browser = setUp(false);
  await browser.radar.initRadarService(new User({ emailaddress: 'ann@example.com' }));
  await browser.radar.startTrip(ORDER);
  await browser.radar.cancelTrip();
  for (const call of Object.values(browser.phone)) expect(call).not.toHaveBeenCalled();
});

test('checks the permission when the guest returns to the app, even if the last check failed', async () => {
  const { radar, resume, mayLocate } = setUp();
  const seen: boolean[] = [];
  mayLocate.mockResolvedValueOnce(false).mockRejectedValueOnce(new Error('no answer'));
  radar.getLocationTrackingStatus().subscribe((isShared) => seen.push(isShared));
  for (let visit = 0; visit < 2; visit++) {
    await vi.advanceTimersByTimeAsync(0);
    resume.next();
  }
  await vi.advanceTimersByTimeAsync(0);
  expect(seen).toEqual([false, true]);
});
