import { Calendar } from '../models/calendar.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs, zonedTime } from '../util/date';
import { buildOrderDays, OrderDaysQuestion } from './order-slots';

/** Monday, December 21st 2026. */
const DAY = ['20261221 10:00', '20261221 22:00'];
const TOMORROW = ['20261222 10:00', '20261222 22:00'];

interface Case {
  hours?: string[][];
  utcoffset?: number;
  now?: string;
  earliest?: string;
  restaurant?: Partial<Restaurant>;
  notToday?: boolean;
}

/** Returns the available days, each as "label: first time to last time (count)". */
function offer({ hours = [DAY], utcoffset = -5, now = '20261221 09:00', earliest = now, ...rest }: Case) {
  const at = (clock: string) => zonedTime(clock, utcoffset)!;
  const { ranges } = new Calendar({ utcoffset, ranges: hours.map(([start, end]) => ({ start, end })) } as object);
  const question: OrderDaysQuestion = {
    ranges,
    restaurant: { utcoffset, acceptsordersbeforeopening: false, ...rest.restaurant },
    earliest: at(earliest),
    // The device's time zone may differ from the restaurant's.
    now: dayjs(at(now).toDate()),
    notToday: rest.notToday,
  };
  return buildOrderDays(question).map(({ label, times }) => {
    const [first, last] = [times[0], times[times.length - 1]].map((time) => time.format('H:mm'));
    return `${label}: ${first} to ${last} (${times.length})`;
  });
}

beforeEach(() => {
  Object.assign(CoreEnvironment, { dosNotSupportOrdersAtOpeningOffset: 15, dosNotSupportOrders2CloseOffset: 30 });
});

const early = { acceptsordersbeforeopening: true };
const late = { acceptsordersuntilclosing: true };

test.each<[string, Case, string[]]>([
  ['opens later', {}, ['Today, December 21st: 10:15 to 21:30 (46)']],
  ['is open now', { now: '20261221 14:07' }, ['Today, December 21st: 14:15 to 21:30 (30)']],
  ['closes soon', { now: '20261221 21:31' }, []],
  ['takes orders for the moment it opens', { restaurant: early }, ['Today, December 21st: 10:00 to 21:30 (47)']],
  ['takes orders until it closes', { restaurant: late }, ['Today, December 21st: 10:15 to 22:00 (48)']],
  [
    'opens at half past',
    { hours: [['20261221 10:30', '20261221 12:00']], restaurant: early },
    ['Today, December 21st: 10:30 to 11:30 (5)'],
  ],
  [
    'is closed today, and on the day after tomorrow',
    { now: '20261220 12:00', hours: [DAY, ['20261223 10:00', '20261223 12:00'], ['20261227 10:00', '20261227 12:00']] },
    [
      'Tomorrow, December 21st: 10:15 to 21:30 (46)',
      'Wednesday, December 23rd: 10:15 to 11:30 (6)',
      'Sunday, December 27th: 10:15 to 11:30 (6)',
    ],
  ],
  [
    'is open over midnight',
    { hours: [['20261221 18:00', '20261222 02:00']], now: '20261221 22:50' },
    ['Today, December 21st: 23:00 to 23:45 (4)', 'Tomorrow, December 22nd: 0:00 to 1:30 (7)'],
  ],
  [
    'closes at midnight and opens on the next day',
    { hours: [['20261221 18:00', '20261222 00:00'], TOMORROW], now: '20261221 23:40', restaurant: late },
    ['Today, December 21st: 23:45 to 23:45 (1)', 'Tomorrow, December 22nd: 0:00 to 22:00 (49)'],
  ],
  [
    'closes at midnight and stays closed',
    { hours: [['20261221 18:00', '20261222 00:00']], now: '20261221 23:40', restaurant: late },
    ['Today, December 21st: 23:45 to 23:45 (1)'],
  ],
  [
    'never closes',
    {
      hours: [
        ['20261221 00:00', '20261222 00:00'],
        ['20261222 00:00', '20261223 00:00'],
      ],
      now: '20261221 23:20',
    },
    ['Today, December 21st: 23:30 to 23:45 (2)', 'Tomorrow, December 22nd: 0:15 to 23:30 (94)'],
  ],
  ['runs on Sydney time', { utcoffset: 11, now: '20261221 20:50' }, ['Today, December 21st: 21:00 to 21:30 (3)']],
  [
    'needs time for a large order',
    { hours: [DAY, TOMORROW], earliest: '20261221 21:40' },
    ['Tomorrow, December 22nd: 10:15 to 21:30 (46)'],
  ],
  [
    'delivers only on later days',
    { hours: [DAY, TOMORROW], notToday: true },
    ['Tomorrow, December 22nd: 10:15 to 21:30 (46)'],
  ],
])('a restaurant that %s', (_, question, expected) => {
  expect(offer(question)).toEqual(expected);
});
