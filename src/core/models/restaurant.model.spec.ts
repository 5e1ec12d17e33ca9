/*
 * Tests the opening hours, labels and services of a restaurant at fixed moments. `restaurantAt`
 * sets a fake clock and builds a restaurant with a single business range, and the expectations
 * read the labels against that clock. The fake clock is shared state: nothing here restores the
 * real one, so a later test runs at the last time set unless it sets its own.
 */
import { vi } from 'vitest';
import { Calendar } from './calendar.model';
import { Restaurant } from './restaurant.model';

/** Creates a restaurant with one business range, at the given local time. */
function restaurantAt(clock: string, weekday: string, start: string, end: string, utcoffset = -5): Restaurant {
  const [day, time] = clock.split(' ');
  // The local time is read as if it were UTC and then shifted: 12:00 at offset -5 becomes 17:00
  // UTC, and at offset 9 it becomes 03:00 UTC.
  const instant = Date.parse(`${day}T${time}:00Z`) - utcoffset * 3_600_000;
  vi.useFakeTimers({ now: instant });
  const calendars = { calendar: [{ type: 'business', ranges: [{ weekday, start, end }] }] };
  return new Restaurant({ id: 1, utcoffset, isavailable: true, calendars });
}

// 21 December 2026 is a Monday.
test.each([
  ['2026-12-21 12:00', 'Mon', '20261221 06:00', '20261221 22:00', '6:00 AM to 10:00 PM', true],
  ['2026-12-21 22:00', 'Mon', '20261221 06:00', '20261221 22:00', '6:00 AM to 10:00 PM', false], // start and end are excluded
  ['2026-12-21 12:00', 'Mon', '20261221 06:00', '20261222 00:00', '6:00 AM to midnight', true],
  ['2026-12-21 12:00', 'Mon', '20261221 00:00', '20261221 22:00', '12:00 AM to 10:00 PM', true],
  ['2026-12-21 12:00', 'Mon', '20261221 00:00', '20261222 00:00', '24 hours', true],
  ['2026-12-21 23:30', 'Mon', '20261221 22:00', '20261222 02:00', '10:00 PM to 2:00 AM', true],
  ['2026-12-22 01:00', 'Mon', '20261221 22:00', '20261222 02:00', '10:00 PM to 2:00 AM', true],
  ['2026-12-22 03:00', 'Mon', '20261221 22:00', '20261222 02:00', 'Closed', false],
])('at %s, open on %s from %s to %s: "%s", open now: %s', (clock, weekday, start, end, label, open) => {
  // The same local times must give the same result at each offset. At offset 9, 06:00 on 21
  // December is still 20 December in UTC, so comparing UTC days would fail.
  for (const utcoffset of [-5, -10, 9]) {
    const restaurant = restaurantAt(clock, weekday, start, end, utcoffset);
    expect([restaurant.hoursLabelToday, restaurant.isOpen]).toEqual([label, open]);
  }
});

test('the labels of a week start on Sunday, and include closed days', () => {
  const restaurant = restaurantAt('2026-12-21 12:00', 'Mon', '20261221 06:00', '20261221 22:00');
  const [sunday, monday] = restaurant.carryoutHoursLabel!;
  expect([sunday, monday]).toEqual([
    { day: 'Sunday', hours: 'Closed' },
    { day: 'Monday', hours: '6:00 AM to 10:00 PM' },
  ]);
  // Without `candeliver` the labels come from the dispatch calendar, which this restaurant doesn't
  // have.
  expect(restaurant.dispatchHoursLabel!.every(({ hours }) => hours === 'Closed')).toBe(true);
  expect(new Restaurant({ ...restaurant, gorvel: { calendars_source: 'else' } }).hoursLabelToday).toBe('');
});

test('values that depend on the time are always current, also in a stored restaurant', () => {
  const restaurant = restaurantAt('2026-12-21 23:50', 'Tue', '20261222 06:00', '20261222 22:00');
  const stored = { ...restaurant, isOpen: false, hoursLabelToday: 'Closed' };
  // The first restaurant is built once, before the clock moves, so a value computed in its
  // constructor would fail the second check.
  const told = () =>
    [restaurant, new Restaurant(stored)].map(({ isOpen, hoursLabelToday }) => [isOpen, hoursLabelToday]);
  expect(told()).toEqual(Array(2).fill([false, 'Closed']));
  vi.setSystemTime(Date.parse('2026-12-22T06:16:00-05:00'));
  expect(told()).toEqual(Array(2).fill([true, '6:00 AM to 10:00 PM']));
});

test('without a list of calendars, the hours are unknown', () => {
  expect([{}, { calendar: null }].map((calendars) => new Restaurant({ calendars }).isOpen)).toEqual([null, null]);
});

test('a closed day does not show the hours of the same weekday next week', () => {
  // The range starts on Monday the 28th, one week after the clock's day, so both labels must be
  // "Closed".
  const restaurant = restaurantAt('2026-12-21 12:00', 'Mon', '20261228 06:00', '20261228 22:00');
  expect(restaurant.carryoutHoursLabel![1]).toEqual({ day: 'Monday', hours: restaurant.hoursLabelToday });
});

test('copies and stored restaurants keep their hours', () => {
  const restaurant = restaurantAt('2026-12-21 12:00', 'Mon', '20261221 06:00', '20261221 22:00');
  expect(new Restaurant(restaurant)).toEqual(restaurant);

  // JSON turns the times into UTC text, so 06:00 at offset -5 is stored as 11:00 UTC. The new
  // `Calendar` has to bring back the local time and the offset.
  const stored = JSON.parse(JSON.stringify(restaurant));
  stored.calendars = stored.calendars.map((calendar: object) => new Calendar(calendar));
  expect(new Restaurant(stored).getHours('business')!.ranges![0].start!.format()).toBe('2026-12-21T06:00:00-05:00');
  expect(new Restaurant(stored).hoursLabelToday).toBe('6:00 AM to 10:00 PM');
});

test('the services of a restaurant', () => {
  const restaurant = new Restaurant({
    latitude: 39.7,
    longitude: -84.1,
    supportsonlineordering: true,
    isavailable: false,
    canpickup: true,
    supportscurbside: true,
    supportsdispatch: true,
  });
  expect(restaurant.canOrder()).toBe(false);
  // The hand-off modes don't depend on `canOrder`. Dispatch is listed as "delivery" here, while
  // `getDeliveryMode` tells which kind it is.
  expect(restaurant.getSupportedHandoffModes({ withDelivery: true })).toEqual(['pickup', 'curbside', 'delivery']);
  expect(restaurant.getDeliveryMode()).toBe('dispatch');
  expect(restaurant.directionsURL).toMatch(/\/maps\/dir\/\?api=1&destination=39\.7,-84\.1$/);
  expect(restaurant.isOpen).toBeNull();
});
