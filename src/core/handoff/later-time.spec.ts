import { Basket } from '../models/basket.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs } from '../util/date';
import { suggestedTime } from './later-time';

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
