import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { TimingService } from './timing.service';

const calendar = (type: string, start: string, end: string) => ({ type, ranges: [{ start, end }] });

test('the answers follow the clock, also for a restaurant that was loaded before it opened', () => {
  CoreEnvironment.dosNotSupportOrders2CloseOffset = 30;
  vi.useFakeTimers({ now: new Date('2026-12-21T05:00:00-05:00') });
  const timing = new TimingService();
  const restaurant = new Restaurant({
    utcoffset: -5,
    calendars: {
      calendar: [
        calendar('business', '20261221 06:00', '20261221 23:00'),
        calendar('curbsidepickup', '20261221 11:00', '20261221 21:00'),
      ],
    },
  });
  const answersAt = (time: string) => {
    vi.setSystemTime(new Date(`2026-12-21T${time}:00-05:00`));
    return {
      takeout: timing.isTakeoutOpen(restaurant),
      curbside: timing.isCurbsideOpen(restaurant),
      curbsideLater: timing.isBeforeCurbsideHoursToday(restaurant),
      pickupOrders: timing.isWithinOrderWindow(restaurant, 'pickup'),
      curbsideOrders: timing.isWithinOrderWindow(restaurant, 'curbside'),
    };
  };
  const closed = { takeout: false, curbside: false, curbsideLater: false, pickupOrders: false, curbsideOrders: false };
  const open = { ...closed, takeout: true, pickupOrders: true };
  expect(answersAt('06:00')).toEqual(closed);
  expect(answersAt('08:00')).toEqual({ ...open, curbsideLater: true, curbsideOrders: true });
  expect(answersAt('20:30')).toEqual({ ...open, curbside: true });
  expect(answersAt('22:29')).toEqual(open);
  expect(answersAt('22:30')).toEqual({ ...open, pickupOrders: false });
});

test.each([
  ['around the clock', '20261222 00:00', '20261223 00:00', true],
  ['until a little after midnight', '20261222 00:00', '20261222 00:05', false],
  ['until midnight, and again in the morning', '20261222 06:00', '20261223 00:00', false],
])('at 23:40 a restaurant that is open %s', (_, start, end, takesOrders) => {
  CoreEnvironment.dosNotSupportOrders2CloseOffset = 30;
  vi.useFakeTimers({ now: new Date('2026-12-21T23:40:00-05:00') });
  const { ranges } = calendar('business', '20261221 00:00', '20261222 00:00');
  const calendars = { calendar: [{ type: 'business', ranges: [...ranges, { start, end }] }] };
  const restaurant = new Restaurant({ utcoffset: -5, calendars });
  expect(new TimingService().isWithinOrderWindow(restaurant, 'pickup')).toBe(takesOrders);
});
