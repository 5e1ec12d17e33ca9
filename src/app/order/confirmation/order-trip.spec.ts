import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { basketAt, restaurant } from '../../../core/facade/facade-fixture';
import { Basket } from '../../../core/models/basket.model';
import { Order } from '../../../core/models/order.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { Radar } from '../../../core/native/radar.adapter';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { changeSettings } from '../../settings/environment';
import { beginTrips, mayShowArrivalWidget } from './order-trip';

const placed = (data: object = {}) =>
  new Order({ id: 'o1', oloid: '77', status: 'In Progress', deliverymode: 'pickup', ...data } as object);

@Component({ template: '' })
class Page {
  readonly order = signal<Order | null>(null);
  readonly basket = signal<Basket | null>(basketAt(101, { deliverymode: 'pickup', timemode: 'asap' }));

  constructor() {
    beginTrips(this.order, this.basket);
  }
}

function setUp() {
  changeSettings({ isMobileApp: true });
  localStorage.setItem('extref', '7101');
  const resume = new Subject<void>();
  const permission = { isGranted: true };
  const startTrip = vi.fn(async () => ({}));
  const quiet = {
    reports: new Subject(),
    locations: new Subject(),
    errors: new Subject(),
    stopTracking: async () => ({}),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Radar, useValue: { isAvailable: true, startTrip, ...quiet } },
      { provide: AppLifecycle, useValue: { pause: new Subject(), resume } },
      { provide: NativeShellService, useValue: { mayLocate: async () => permission.isGranted } },
    ],
  });
  const fixture = TestBed.createComponent(Page);
  const page = fixture.componentInstance;
  const show = async (order: Order) => {
    page.order.set(order);
    await fixture.whenStable();
  };
  const comeBack = async () => {
    resume.next();
    await fixture.whenStable();
  };
  return { fixture, page, permission, startTrip, show, comeBack };
}

test('the trip to an order starts once', async () => {
  const { fixture, page, startTrip, show, comeBack } = setUp();
  await show(placed());
  await show(placed({ status: 'Scheduled' }));
  await comeBack();
  expect(startTrip).toHaveBeenCalledOnce();

  await show(placed({ id: 'o2', oloid: '78' }));
  expect(startTrip).toHaveBeenCalledTimes(2);
  fixture.destroy();
  page.order.set(placed({ id: 'o3', oloid: '79' }));
  await comeBack();
  expect(startTrip).toHaveBeenCalledTimes(2);
});

test('the trip starts when the guest returns from the settings, but not for a completed order', async () => {
  const { permission, startTrip, show, comeBack } = setUp();
  permission.isGranted = false;
  await show(placed());
  expect(startTrip).not.toHaveBeenCalled();
  permission.isGranted = true;
  await comeBack();
  expect(startTrip).toHaveBeenCalledOnce();
  await show(placed({ id: 'o0', oloid: '70', status: 'Completed' }));
  expect(startTrip).toHaveBeenCalledOnce();
});

test.each<[string, object, boolean, boolean]>([
  ['a pickup without further data', {}, false, true],
  ['a car that is expected today', { arrivalstatus: 'Arrived' }, true, true],
  ['an order that is opened on a desktop', { arrivalstatus: 'Not Arrived' }, false, false],
  ['an order for another day', { arrivalstatus: 'Not Arrived', readytime: '20270309 12:30' }, true, false],
  ['a delivery', { deliverymode: 'dispatch' }, true, false],
  ['a cancelled order', { status: 'Canceled' }, true, false],
])('whether the location can be shared for %s', (_, data, isOnPhone, expected) => {
  vi.useFakeTimers({ now: new Date('2027-03-08T17:00:00Z') });
  const order = placed({ readytime: '20270308 12:30', ...data });
  expect(mayShowArrivalWidget(order, restaurant(101), isOnPhone)).toBe(expected);
});
