import { vi } from 'vitest';
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs } from '../util/date';
import { ModelData } from './base.model';
import { BasketProduct } from './basket-product.model';
import { Basket } from './basket.model';
import { Order } from './order.model';
import { Restaurant } from './restaurant.model';
import { TimeWanted } from './time-wanted.model';

const restaurant = new Restaurant({ id: 102, extref: '7102', utcoffset: -5 });

/** A basket as the platform sends it, with its restaurant. */
const record: ModelData<Basket> = Object.freeze({
  id: 'b-17',
  vendorid: 102,
  timemode: 'asap',
  deliverymode: 'curbside',
  timewanted: null,
  readytime: '20261221 17:42',
  earliestreadytime: '20261221 17:42',
  leadtimeestimateminutes: 12,
  subtotal: 11.98,
  salestax: 0.9,
  tip: 1.8,
  total: 14.68,
  customerhandoffcharge: 0,
  fees: [],
  totalfees: 0,
  discount: 0,
  discounts: [],
  coupon: null,
  appliedrewards: [],
  donations: [],
  allowstip: true,
  deliveryaddress: null,
  maximumbasketquantity: null,
  customfields: [{ id: 11, label: 'Car colour', value: 'Blue', isrequired: true, scope: 'curbsidepickupordersonly' }],
  products: [
    {
      id: 1,
      productid: 1022101,
      productId: 1022101,
      name: 'Classic Burger',
      quantity: 2,
      totalcost: 11.98,
      choices: [{ choiceid: 10221011, optionid: 10221011, name: 'Cheese', quantity: 1, price: 0.5, indent: 0 }],
    },
  ],
  gorvel: { cross_sell: [{ id: 5 }, { id: 7 }, { id: 5 }], cross_sell_source_used: 'sample', products: [] },
  restaurant,
});
const scheduled: ModelData<Basket> = { ...record, timemode: 'advance', readytime: null, timewanted: '20261221 18:30' };

test('a basket has its times in the time zone of the restaurant', () => {
  const basket = new Basket(scheduled);
  expect(basket.timewanted!.format()).toBe('2026-12-21T18:30:00-05:00');
  expect(basket.earliestreadytime!.format('HH:mm')).toBe('17:42');
  expect(basket.restaurantExtRef).toBe('7102');
  expect(basket.products[0]).toMatchObject({ costperproduct: 5.99, original_quantity: 2 });
  expect(basket.crosssell.map(({ id }) => id)).toEqual([5, 7]);
});

test.each([
  ['with a line', record],
  ['scheduled', scheduled],
  ['empty', { ...record, products: [] }],
])('a basket %s equals its copies, and keeps its times in storage', (_name, data) => {
  const basket = new Basket(data);
  expect(new Basket(new Basket(basket))).toEqual(basket);
  expect(data.products).not.toContainEqual(expect.any(BasketProduct));

  const restored = new Basket({ ...JSON.parse(JSON.stringify(basket)), restaurant: undefined });
  restored.showTimesAt(-5);
  for (const time of ['timewanted', 'readytime', 'earliestreadytime'] as const) {
    expect(restored[time]?.format()).toBe(basket[time]?.format());
  }
});

test.each([
  ['a basket with lines', { products: record.products }, '12:00', 10],
  ['an empty basket, short lead time', { products: [] }, '12:16', 10],
  ['an empty basket, long lead time', { products: [], leadtimeestimateminutes: 20 }, '12:01', 20],
  ['a raised lead time', { products: record.products, leadtimeestimateminutes: 9 }, '12:06', 15, true],
  ['a delivery', { products: record.products, deliverymode: 'delivery' as const }, '12:00', 10, true],
])('earliest ready time of %s', (_name, changes, expected, lead, offsetOrderTime = false) => {
  Object.assign(CoreEnvironment, { offsetOrderTime, orderTimeOffsetMinutes: 15 });
  const fresh = { earliestreadytime: '20261221 12:00', readytime: null, leadtimeestimateminutes: 10 };
  const basket = new Basket({ ...record, ...fresh, ...changes });
  expect(basket.earliestreadytime!.format('HH:mm')).toBe(expected);
  expect(basket.leadtimeestimateminutes).toBe(lead);
});

test('the wanted time in words', () => {
  vi.useFakeTimers({ now: new Date('2026-12-22T03:00:00Z') }); // still the 21st at the restaurant
  const label = (timewanted: string) => new Basket({ ...scheduled, timewanted }).getTimeWantedLabel();
  expect(label('20261221 23:30')).toBe('Today at 11:30 PM');
  expect(label('20261222 06:00')).toBe('Tomorrow at 6:00 AM');
  expect(label('20261224 06:00')).toBe('Thursday at 6:00 AM');
  expect(label('20270102 18:30')).toBe('1/2/2027 at 6:30 PM');

  const [orderWindow, emptyBasketLeadTime] = [
    { lower: 0, upper: 5 },
    { lower: 10, upper: 15 },
  ];
  Object.assign(CoreEnvironment, { showTimeReadyRange: true, orderWindow, emptyBasketLeadTime });
  expect(new Basket(record).getTimeWantedLabel()).toBe('12 - 17 minutes');
  expect(new Basket({ ...record, products: [] }).getTimeWantedLabel()).toBe('22 - 27 minutes');
});

test('the discount label is the coupon, or else the reward', () => {
  const discounts = [{ amount: 3 }, { amount: 1 }];
  const appliedrewards = [{ label: 'Free fries' }, { label: 'Free tea' }];
  expect(new Basket({ ...record, discounts, appliedrewards })).toMatchObject({
    discountlabel: 'Free fries',
    coupondiscount: 3,
  });
  expect(new Basket({ ...record, discounts, coupon: { couponcode: 'SAVE5' } }).discountlabel).toBe('SAVE5');
});

test('lines combine equal options, and compare products by either name of the id', () => {
  const cheese = { name: 'Cheese', price: 0.5 };
  const line = new BasketProduct({ productid: 1, choices: [cheese, { name: 'Onion' }, cheese] });
  expect(line.displayChoices.map(({ name, quantity }) => [name, quantity])).toEqual([
    ['Cheese', 2],
    ['Onion', 1],
  ]);
  expect(line.choices).toHaveLength(3);
  expect(line.equals(new BasketProduct({ productId: 1 }))).toBe(true);
  expect(line.equals(new BasketProduct({ productid: 2 }))).toBe(false);
});

test('a wanted time is converted from the time zone of the restaurant', () => {
  const time = new TimeWanted({ year: 2026, month: 12, day: 19, hour: 18, minute: 30 });
  expect(time.getDateObject(-5).toISOString()).toBe('2026-12-19T23:30:00.000Z');
});

test('a manual-fire order is ready at the scheduled time', () => {
  const held: ModelData<Order> = {
    ...record,
    timemode: 'manualfire',
    readytime: '20261221 17:42',
    timeplaced: '20261221 17:30',
  };
  const field = { label: 'timewanted', value: '2026-12-21T18:30:00.000-05:00' };
  const order = new Order({ ...held, customfields: [field] });
  expect(dayjs(order.readytime).format()).toBe('2026-12-21T18:30:00-05:00');
  expect([order.inLaterMode(), order.inASAPMode()]).toEqual([true, false]);
  expect(new Order(order)).toEqual(order);

  // The field may have an earlier choice.
  const asap = new Order({ ...held, timemode: 'asap', customfields: [field] });
  expect([dayjs(asap.readytime).format(), asap.inLaterMode()]).toEqual(['2026-12-21T17:42:00-05:00', false]);

  const open = new Order({ ...held, restaurant: undefined, customfields: [{ ...field, value: '' }] });
  expect([open.inASAPMode(), open.timeplaced]).toEqual([true, '20261221 17:30']);
});
