import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Clock } from './clock.service';
import { nowAt } from './date';

const resumed = new Subject<void>();
const sleep = () => vi.setSystemTime(new Date('2026-12-21T18:00:30-05:00'));

test.each([
  ['the next minute has begun', () => vi.advanceTimersByTime(31_000), '12:01'],
  ['the phone app is back', () => (sleep(), resumed.next()), '18:00'],
  ['the page is shown again', () => (sleep(), document.dispatchEvent(new Event('visibilitychange'))), '18:00'],
])('values that depend on the time are updated when %s', (_, pass, expected) => {
  vi.useFakeTimers({ now: new Date('2026-12-21T12:00:30-05:00') });
  TestBed.inject(Clock).start(resumed);
  const time = computed(() => nowAt(-5).format('HH:mm'));
  expect(time()).toBe('12:00');
  pass();
  expect(time()).toBe(expected);
});
