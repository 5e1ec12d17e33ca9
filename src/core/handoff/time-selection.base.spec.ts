/*
 * Checks that the offered times depend on the current time, not only on the ready time stored in
 * the basket.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { basketAt, facadeWith, restaurant } from '../facade/facade-fixture';
import { TimeSelectionBase } from './time-selection.base';

@Component({ template: '' })
class TimeSelection extends TimeSelectionBase {}

test('a basket that was loaded long ago offers no time that has passed', () => {
  vi.useFakeTimers({ now: new Date('2026-12-21T13:30:00-05:00') });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const ranges = [{ start: '20261221 10:00', end: '20261221 22:00' }];
  const shop = restaurant(101, { calendars: { calendar: [{ type: 'business', ranges }] } } as object);
  // The stored ready time is 80 minutes old at 13:30, and on its own would allow 12:15. Counting
  // the lead time from now gives 13:40, and the next quarter of an hour is 13:45.
  const read = { earliestreadytime: '20261221 12:10', leadtimeestimateminutes: 10 };
  const basket = basketAt(101, { restaurant: shop, products: [{}], deliverymode: 'pickup', timemode: 'asap', ...read });
  facadeWith({ asap: basket }).dispatch('SET_BASKET', basket);
  const [today] = TestBed.createComponent(TimeSelection).componentInstance.dropdownDates();
  expect(today.times[0].format('H:mm')).toBe('13:45');
});
