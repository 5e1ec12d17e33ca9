import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { basketAt, facadeWith, restaurant } from '../../../core/facade/facade-fixture';
import { Category } from '../../../core/models/category.model';
import { changeSettings } from '../../settings/environment';
import { OrderProblems } from './order-problems';

const hours = (type: string, from: string, to: string) => ({
  type,
  ranges: [{ start: `20261221 ${from}`, end: `20261221 ${to}` }],
});
const calendar = [
  hours('business', '08:00', '22:00'),
  hours('curbsidepickup', '11:00', '20:00'),
  hours('drivethru', '08:00', '23:00'),
];
const breakfast = new Category({
  name: 'Breakfast (Until 10:30)',
  products: [{ id: 1 }],
  metadata: [{ key: 'availability', value: '{"endTime":"10:30"}' }],
} as object);

/** Returns the problem of an order for now, unless `data` has another time. */
function problemAt(now: string, { place = {}, data = {} }: Record<string, object>) {
  vi.useFakeTimers({ now: new Date(`2026-12-21T${now}:00-05:00`) });
  const location = restaurant(1, {
    isavailable: true,
    supportsonlineordering: true,
    supportedtimemodes: ['asap', 'advance'],
    calendars: { calendar },
    ...place,
  } as object);
  const basket = basketAt(1, { restaurant: location, deliverymode: 'pickup', timemode: 'asap', ...data });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  changeSettings({ dosNotSupportOrdersAtOpeningOffset: 15, dosNotSupportOrders2CloseOffset: 30 });
  facadeWith().dispatch('SET_BASKET', basket);
  const problems = TestBed.runInInjectionContext(() => new OrderProblems());
  const { text, solution } = problems.find(location, basket, breakfast) ?? {};
  return [text, solution || undefined];
}

const SOON = 'This restaurant closes soon and takes no more orders for now.';
const at = (time: string) => ({ data: { timemode: 'advance', timewanted: `20261221 ${time}` } });
const curbside = { data: { deliverymode: 'curbside' } };

test.each<[string, string, Record<string, object>, string?, string?]>([
  ['a restaurant that is open', '09:00', {}],
  ['one that opens later', '07:00', {}, 'This restaurant is closed right now.', 'time'],
  ['one that has closed', '22:01', {}, 'This restaurant is closed right now.', 'restaurant'],
  ['one that closes soon', '21:30', {}, SOON, 'restaurant'],
  ['one that accepts orders until it closes', '21:30', { place: { acceptsordersuntilclosing: true } }, SOON, 'time'],
  ['a time after closing', '09:00', at('22:30'), 'This restaurant is closed at the time of your order.', 'time'],
  ['curbside that begins later', '09:00', curbside, 'Order.handoff_options.curbside begins at 11:00 AM.', 'time'],
  [
    'curbside that has ended',
    '20:30',
    curbside,
    'Order.handoff_options.curbside is closed right now, but Common.Labels.pick_up is open.',
  ],
  ['breakfast after 10:30', '10:31', {}, 'Breakfast is not served right now.'],
  ['breakfast for later', '08:30', at('12:00'), 'Breakfast is not served at the time of your order.', 'time'],
])('the menu describes the problem and the solution: %s', (_, now, order, text, solution) => {
  expect(problemAt(now, order)).toEqual([text, solution]);
});
