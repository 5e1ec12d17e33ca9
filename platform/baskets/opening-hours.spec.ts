/*
 * Tests opening hours, calendars and offsets from UTC at fixed moments. Each test picks its own
 * time, and the shared clock is reset afterwards so that a shifted time cannot leak into the next
 * test.
 */
import { afterEach, describe, expect, test } from 'vitest';

import { clock, wallClock } from '../ground/clock';
import { storeById, storesAt } from '../stores/stores';
import { isOpen } from './checks';

afterEach(() => clock.reset());

describe('opening hours', () => {
  // At offsets of -4 in July and -5 in December, these are 00:05, 08:50, 13:00 and 23:59 local
  // time, so the cases include both sides of midnight and the turn of the year.
  test.each(['2026-07-04T04:05:00Z', '2026-12-21T13:50:00Z', '2026-12-21T18:00:00Z', '2027-01-01T04:59:00Z'])(
    'include an open, a closing and a closed restaurant at %s',
    (time) => {
      const now = new Date(time);
      clock.set(now);
      // Only the time asked about moves. The clock stays at `now`, from which the store is looked
      // up.
      const openAfter = (id: number, minutes: number) => {
        const store = storeById(id)!;
        return isOpen(store, 'pickup', wallClock(new Date(now.getTime() + minutes * 60_000), store.utcoffset));
      };
      expect([0, 600].map((minutes) => openAfter(101, minutes))).toEqual([true, true]);
      expect([0, 7 * 60].map((minutes) => openAfter(102, minutes))).toEqual([true, true]);
      // This store must close between 14 and 31 minutes from now, and the next one must open
      // between 59 and 121 minutes from now.
      expect([0, 14, 31].map((minutes) => openAfter(105, minutes))).toEqual([true, true, false]);
      expect([0, 59, 121].map((minutes) => openAfter(109, minutes))).toEqual([false, false, true]);
      expect(openAfter(103, 0)).toBe(false);
    },
  );

  test('are returned for the requested days, with the weekday of their start', () => {
    clock.set(new Date('2026-12-21T18:00:00Z'));
    // The range crosses 29 February of a leap year, and both its ends are included.
    const { calendar } = storeById(103, { from: '20280228', to: '20280301' })!.calendars;
    expect(calendar.find(({ type }) => type === 'business')!.ranges).toEqual([
      { weekday: 'Mon', start: '20280228 06:00', end: '20280228 23:00' },
      { weekday: 'Tue', start: '20280229 06:00', end: '20280229 23:00' },
      { weekday: 'Wed', start: '20280301 06:00', end: '20280301 23:00' },
    ]);
  });

  test('follow daylight saving', () => {
    const offsets = (time: string) =>
      [101, 110, 112].map((id) => storesAt(new Date(time)).find((s) => s.id === id)!.utcoffset);
    expect(offsets('2026-07-01T12:00:00Z')).toEqual([-4, -7, -6]);
    expect(offsets('2026-12-01T12:00:00Z')).toEqual([-5, -8, -7]);
  });
});
