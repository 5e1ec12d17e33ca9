/*
 * Checks the time rules for ordering against a faked clock, close to the moments at which their
 * results change. The first group reads them through computed signals, which must update while
 * time passes. The other tests call the service directly and set the clock themselves.
 */
import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER } from 'rxjs';
import { basketAt, facadeWith, restaurant } from '../facade/facade-fixture';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { AvailabilityService } from '../restaurant-choice/availability.service';
import { obstacleTo } from '../product/obstacle';
import { CoreEnvironment } from '../settings/core-environment';
import { waitTimeLabel } from '../shell/wait-time-label';
import { Clock } from '../util/clock.service';
import { openHandoffs } from './open-handoffs';
import { TimingService } from './timing.service';

const calendar = (type: string, start: string, end: string) => ({ type, ranges: [{ start, end }] });

describe('a computed value shows within a minute that', () => {
  const calendars = { calendar: [calendar('business', '20261221 06:00', '20261221 23:00')] };
  const shop = restaurant(101, {
    isavailable: true,
    supportsonlineordering: true,
    supportscurbside: false,
    supportsdrivethru: false,
    calendars,
  } as object);
  const bag = basketAt(101, { restaurant: shop, deliverymode: 'pickup', timemode: 'asap' });
  const forTomorrow = basketAt(101, { ...bag, timemode: 'advance', timewanted: '20261222 09:00' });
  const eggs = new Product({ metadata: [{ key: 'availability', value: '{"endTime":"10:30"}' }] });
  const timing = new TimingService();

  // Each row has a title, the moment of the change, the value to read, and its result before and
  // after. With the pause of 30 minutes, ordering for now ends at 22:30 although the restaurant
  // closes at 23:00. Breakfast changes at 10:31, because the eggs can still be ordered during the
  // minute 10:30.
  test.each<[string, string, (availability: AvailabilityService) => unknown, unknown, unknown]>([
    ['the restaurant has opened', '21T06:00', () => timing.takesOrders(shop), false, true],
    ['breakfast is over', '21T10:31', () => obstacleTo(eggs, bag), null, 'time'],
    ['it is too late to order for now', '21T22:30', () => timing.isWithinOrderWindow(shop), true, false],
    ['pickup has ended', '21T23:00', () => openHandoffs(shop, timing, bag).pickup, true, false],
    ['the restaurant has closed', '21T23:00', (availability) => availability.checkStoreIsOpen(shop), true, false],
    [
      'the order is for today',
      '22T00:00',
      () => waitTimeLabel(forTomorrow)[1],
      'Tomorrow at 9:00AM',
      'Today at 9:00AM',
    ],
  ])('%s', (_, time, look, before, after) => {
    // Starts half a minute early, so that the first reading still shows the old result.
    vi.useFakeTimers({ now: new Date(`2026-12-${time}:00-05:00`).getTime() - 30_000 });
    TestBed.configureTestingModule({ providers: [provideTranslateService()] });
    facadeWith({}, { dosNotSupportOrders2CloseOffset: 30 }).dispatch('SET_BASKET', bag);
    TestBed.inject(Clock).start(NEVER);
    const availability = TestBed.inject(AvailabilityService);
    // A computed signal keeps its value until a signal it has read changes. Calling `look`
    // directly would pass even if nothing announced the new time.
    const seen = computed(() => look(availability));
    expect(seen()).toBe(before);
    // Ends one second after the change, since some limits don't count the exact moment.
    vi.advanceTimersByTime(31_000);
    expect(seen()).toBe(after);
  });
});

test('the results follow the clock, even for a restaurant that was loaded before it opened', () => {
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
    // Moves the clock without running timers, so each answer must come from the time at which the
    // method is called.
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
  // At exactly 06:00 the restaurant still counts as closed; the opening moment itself is excluded.
  expect(answersAt('06:00')).toEqual(closed);
  // Curbside orders are possible from 08:00, although curbside service begins at 11:00, because
  // only its end limits them.
  expect(answersAt('08:00')).toEqual({ ...open, curbsideLater: true, curbsideOrders: true });
  // Curbside ends at 21:00, so its last orders must come before 20:30, while the service itself is
  // still open.
  expect(answersAt('20:30')).toEqual({ ...open, curbside: true });
  expect(answersAt('22:29')).toEqual(open);
  expect(answersAt('22:30')).toEqual({ ...open, pickupOrders: false });
});

// With a closing time of midnight, orders would end at 23:30, too early for 23:40. Hours that
// continue through the next day move the closing to the following midnight. Hours until 00:05 only
// move the limit to 23:35, and hours that resume at 06:00 leave a gap, so midnight remains the
// closing time.
test.each([
  ['around the clock', '20261222 00:00', '20261223 00:00', true],
  ['until a little after midnight', '20261222 00:00', '20261222 00:05', false],
  ['until midnight, and again in the morning', '20261222 06:00', '20261223 00:00', false],
])('whether an order is possible at 23:40 if the restaurant is open %s', (_, start, end, takesOrders) => {
  CoreEnvironment.dosNotSupportOrders2CloseOffset = 30;
  vi.useFakeTimers({ now: new Date('2026-12-21T23:40:00-05:00') });
  const { ranges } = calendar('business', '20261221 00:00', '20261222 00:00');
  const calendars = { calendar: [{ type: 'business', ranges: [...ranges, { start, end }] }] };
  const restaurant = new Restaurant({ utcoffset: -5, calendars });
  expect(new TimingService().isWithinOrderWindow(restaurant, 'pickup')).toBe(takesOrders);
});
