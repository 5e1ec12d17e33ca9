import { Restaurant } from '../models/restaurant.model';
import { hoursSections } from './location-hours.base';

const calendar = (type: string, from: string) => ({
  type,
  ranges: [{ weekday: 'Mon', start: `20261221 ${from}`, end: '20261221 23:00' }],
});

/** Monday's hours of each section. */
function mondays(calendars: object[], offers: object) {
  const record = { utcoffset: -8, isavailable: true, supportsonlineordering: true, ...offers };
  const sections = hoursSections(new Restaurant({ ...record, calendars: { calendar: calendars } }));
  return sections.map(({ tab, hours }) => [tab, hours[1]?.hours]);
}

test('a hand-off without hours of its own has those of the restaurant', () => {
  const all = { canpickup: true, supportscurbside: true, supportsdrivethru: true, supportsdispatch: true };
  const calendars = [calendar('business', '06:00'), calendar('drivethru', '09:00'), calendar('dispatch', '10:00')];
  const delivery = ['deliveryHours', '10:00 AM to 11:00 PM'];
  expect(mondays(calendars, all)).toEqual([
    ['pickupHours', '6:00 AM to 11:00 PM'],
    ['curbsideHours', '6:00 AM to 11:00 PM'],
    ['driveThruHours', '9:00 AM to 11:00 PM'],
    delivery,
  ]);
  expect(mondays(calendars.slice(1), all).map(([tab]) => tab)).toEqual(['driveThruHours', 'deliveryHours']);
  expect(mondays(calendars, { ...all, supportsonlineordering: false })).toEqual([
    ['pickupHours', undefined],
    ['curbsideHours', undefined],
    ['driveThruHours', undefined],
    delivery,
  ]);
});
