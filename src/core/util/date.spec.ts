import { atOffset, dayjs, parseOloDate, zonedTime } from './date';

test.each([
  ['20261219 09:05', -5, '2026-12-19T09:05:00-0500'],
  ['20261219 09:05', 0, '2026-12-19T09:05:00-0000'],
  ['20261219 09:05', 10, '2026-12-19T09:05:00+1000'],
  [atOffset('2026-12-19T18:30:00Z', -8), -5, '2026-12-19T10:30:00-0500'], // keeps the local time
  ['2026-12-19T14:05:00.000Z', -5, '2026-12-19T14:05:00.000Z'],
  ['2026-12-19T14:05:30.000Z', -5, undefined],
  ['tomorrow', -5, undefined],
])('parseOloDate(%s, %i) gives %s', (value, utcoffset, expected) => {
  expect(parseOloDate(value, utcoffset)).toBe(expected);
});

test('reads times in the restaurant’s time zone, from the platform and from storage', () => {
  const time = zonedTime('20261219 18:30', -5)!;
  expect(time.format()).toBe('2026-12-19T18:30:00-05:00');
  expect(zonedTime(JSON.parse(JSON.stringify(time)), -5)!.format()).toBe(time.format());
  for (const month of ['07', '12'])
    expect(zonedTime(`2026${month}19 18:30`)!.format()).toBe(dayjs(`2026-${month}-19T18:30`).format());
  expect(zonedTime('tomorrow', -5)).toBeUndefined();
});

test('a time at a fixed offset doesn’t depend on the device’s time zone', () => {
  const saturday = atOffset('2026-10-31T12:00:00-04:00', -4); // the last day of daylight saving in the US
  expect(saturday.utcOffset(-4).utcOffset(-7).format('HH:mm')).toBe('09:00');
  expect(saturday.add(2, 'day').toISOString()).toBe('2026-11-02T16:00:00.000Z');
  // On Sunday evening, it is already Monday in UTC.
  expect(saturday.add(34, 'hour').startOf('day').toISOString()).toBe('2026-11-01T04:00:00.000Z');
  expect(saturday.hour(18).minute(30).toISOString()).toBe('2026-10-31T22:30:00.000Z');
  expect(saturday.utcOffset(0, true).toISOString()).toBe('2026-10-31T12:00:00.000Z');
});
