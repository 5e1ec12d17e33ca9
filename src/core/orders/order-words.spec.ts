import { addressLine } from '../models/address-line';
import { Menu } from '../models/menu.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import {
  handoffAddress,
  handoffInstructions,
  isHiddenLine,
  canShareArrival,
  orderState,
  readyDay,
  readyTime,
  timeTilReady,
} from './order-words';

const store = (data: object = {}) =>
  new Restaurant({ id: 101, utcoffset: -5, streetaddress: '210 Main St', city: 'Dayton', state: 'OH', ...data });
const order = (data: object = {}) =>
  new Order({
    deliverymode: 'pickup',
    status: 'In Progress',
    readytime: '20261221 14:31',
    restaurant: store(),
    ...data,
  });

/** 23:30 in Dayton, when it is already the next day in many time zones. */
beforeEach(() => vi.useFakeTimers({ now: new Date('2026-12-22T04:30:00Z') }));
afterEach(() => vi.useRealTimers());

test.each([
  ['pickup', 'Picked Up', 'the counter'],
  ['curbside', 'Picked Up', 'the car'],
  ['drivethru', 'Picked Up', 'the counter'],
  ['dinein', 'Completed', 'the counter'],
  ['delivery', 'Delivered', 'the door'],
  ['dispatch', 'Delivered', 'the door'],
  ['a mode that this app doesn’t know', 'Picked Up', 'the counter'],
])('an order for %s', (deliverymode, end, instructions) => {
  Object.assign(CoreEnvironment, {
    defaultPickupMessage: 'the counter',
    defaultCurbsideMessage: 'the car',
    defaultDispatchMessage: 'the door',
  });
  const placed = order({ deliverymode, status: 'Completed' });
  expect([timeTilReady(placed, false), handoffInstructions(placed)]).toEqual([end, instructions]);
});

test('instructions of the restaurant replace the default ones', () => {
  const labels = [{ key: 'curbside-instructions', value: 'Space 4' }];
  const at = (deliverymode: string) => handoffInstructions(order({ deliverymode, restaurant: store({ labels }) }));
  expect([at('curbside'), at('pickup')]).toEqual(['Space 4', null]);
});

test('the time is local to the restaurant, and the order stays unchanged', () => {
  const placed = order();
  const before = JSON.stringify(placed);
  const days = ['20261221 14:30', '20261222 14:30', '20261214 14:30'].map((readytime) =>
    readyDay(order({ readytime })),
  );
  expect(days).toEqual(['Today', 'Tomorrow', 'Monday, December 14th 2026']);
  expect([readyTime(placed), readyTime(placed), readyTime(order({ readytime: '20261221 14:35' }))]).toEqual([
    '02:35pm',
    '02:35pm',
    '02:35pm',
  ]);
  expect(orderState(order({ status: 'Scheduled' }))).toBe('Scheduled 2:31 pm, Dec 21st');
  expect(orderState(order({ status: 'Pending Manual Fire' }))).toBe('Order Not Started');
  expect(JSON.stringify(placed)).toBe(before);
});

test('brands can show a countdown', () => {
  Object.assign(CoreEnvironment, { showTimeReadyRange: true, countDownReadyTime: true });
  const at = (readytime: string) => timeTilReady(order({ timemode: 'asap', readytime }), false);
  expect([at('20261221 23:40'), at('20261221 23:28'), at('20261221 23:20')]).toEqual([
    '10 - 15 minutes',
    '0 - 3 minutes',
    'Ready Now',
  ]);
  CoreEnvironment.countDownReadyTime = false;
});

test.each<[string, object, boolean, boolean]>([
  ['today', { arrivalstatus: 'Not Arrived' }, true, true],
  ['today, on a desktop computer', { arrivalstatus: 'Not Arrived' }, false, false],
  ['today, already delivered', { arrivalstatus: 'Delivered' }, true, false],
  ['tomorrow', { arrivalstatus: 'Not Arrived', readytime: '20261222 14:30' }, true, false],
  ['in another time zone', { arrivalstatus: 'Not Arrived', restaurant: store({ utcoffset: 0 }) }, true, false],
  ['with manual fire', { timemode: 'manualfire' }, false, true],
  ['with manual fire, but canceled', { timemode: 'manualfire', status: 'Canceled' }, true, false],
])('an arrival %s', (_, data, isOnPhone, may) => {
  const placed = order(data);
  expect(canShareArrival(placed, placed.restaurant, isOnPhone)).toBe(may);
});

test('the address is where the food is handed over', () => {
  const deliveryaddress = { streetaddress: '12 Oak Ave', building: 'Apt 4', city: 'Dayton', zipcode: '45402' };
  expect(addressLine(handoffAddress(order()))).toBe('210 Main St, Dayton, OH');
  const address = handoffAddress(order({ deliverymode: 'dispatch', deliveryaddress }));
  expect(addressLine(address)).toBe('12 Oak Ave, Dayton, 45402');
  expect(addressLine(address, { withBuilding: true })).toBe('12 Oak Ave Apt 4, Dayton, 45402');
});

test('recognizes hidden lines and donations', () => {
  const hidden = {
    name: 'Cutlery',
    metadata: [{ key: 'display', value: 'hidden' }],
    products: [{ id: 5, name: 'Fork' }],
  };
  const restaurant = store();
  restaurant.menu = new Menu({ categories: [hidden, { name: 'Sides', products: [{ id: 6, name: 'Fries' }] }] });
  const lines = [{ productId: 5 }, { productid: 5 }, { productId: 6 }, { name: 'TARNO Cares' }];
  expect(lines.map((line) => isHiddenLine(line as never, restaurant))).toEqual([true, true, false, true]);
});
