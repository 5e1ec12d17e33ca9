import { Basket } from '../models/basket.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs } from '../util/date';
import { suggestedTime, takesLaterToday } from './later-time';

test.each([
  ['the bag can be ready soon', '18:00', '18:20', '21 18:45'],
  ['the bag could have been ready long ago', '18:03', '11:00', '21 18:15'],
  ['the bag is ready just before the last order time', '21:10', '21:20', '21 21:30'],
  ['the bag is ready when the restaurant closes', '21:20', '21:50', '21 21:30'],
  ['it is too late for today', '21:40', '11:00', '22 10:15'],
])('suggests a later time if %s', (_, now, ready, time) => {
  Object.assign(CoreEnvironment, { dosNotSupportOrdersAtOpeningOffset: 15, dosNotSupportOrders2CloseOffset: 30 });
  const ranges = ['20261221', '20261222'].map((day) => ({ start: `${day} 10:00`, end: `${day} 22:00` }));
  const restaurant = new Restaurant({ utcoffset: -5, calendars: { calendar: [{ type: 'business', ranges }] } });
  const basket = new Basket({
    restaurant,
    products: [{}],
    earliestreadytime: `20261221 ${ready}`,
    leadtimeestimateminutes: 10,
  });
  const found = suggestedTime(restaurant, basket, dayjs(`2026-12-21T${now}:00-05:00`));
  expect(found?.format('DD HH:mm')).toBe(time);
});

test.each<[string, string, object, object, boolean]>([
  ['before the restaurant opens', '21T08:00-05:00', {}, {}, true],
  ['until the food takes too long for the last time', '21T21:19-05:00', {}, {}, true],
  ['but not afterwards', '21T21:20-05:00', {}, {}, false],
  ['by the clock of the restaurant', '22T00:15-05:00', { utcoffset: -8 }, {}, true],
  ['but not just before a day with times', '20T23:59-05:00', {}, {}, false],
  ['by the hours of the hand-off', '21T20:00-05:00', {}, { deliverymode: 'dispatch' }, false],
  ['but not to eat there', '21T12:00-05:00', {}, { deliverymode: 'dinein' }, false],
  ['but not if all orders are for now', '21T12:00-05:00', { supportedtimemodes: ['asap'] }, {}, false],
  ['but not if no orders are accepted', '21T12:00-05:00', { supportsonlineordering: false }, {}, false],
])('the guest can choose a time today, %s', (_, now, place, data, expected) => {
  vi.useFakeTimers({ now: new Date(`2026-12-${now}`) });
  Object.assign(CoreEnvironment, { dosNotSupportOrdersAtOpeningOffset: 15, dosNotSupportOrders2CloseOffset: 30 });
  const hours = (type: string, end: string) => ({
    type,
    ranges: [{ start: '20261221 10:00', end: `20261221 ${end}` }],
  });
  const restaurant = new Restaurant({
    utcoffset: -5,
    isavailable: true,
    supportsonlineordering: true,
    supportedtimemodes: ['asap', 'advance'],
    calendars: { calendar: [hours('business', '22:00'), hours('dispatch', '20:00')] },
    ...place,
  });
  const basket = new Basket({
    restaurant,
    products: [{}],
    deliverymode: 'pickup',
    leadtimeestimateminutes: 10,
    ...data,
  });
  expect(takesLaterToday(restaurant, basket)).toBe(expected);
});
