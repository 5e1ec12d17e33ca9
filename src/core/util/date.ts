import { signal } from '@angular/core';
import dayjs, { type Dayjs } from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat';
import calendar from 'dayjs/plugin/calendar';
import customParseFormat from 'dayjs/plugin/customParseFormat';
import utc from 'dayjs/plugin/utc';
import { fixedOffset } from './fixed-offset';

// The one place where Day.js is set up: import it from here, never from the package.
dayjs.extend(utc);
dayjs.extend(fixedOffset);
dayjs.extend(customParseFormat);
dayjs.extend(advancedFormat);
dayjs.extend(calendar);
// Day.js writes a date out to see whether it is one, and looks each time that it formats it.
dayjs.extend((_options, { prototype }) => {
  prototype.isValid = function () {
    return !Number.isNaN(this.valueOf());
  };
});

export { dayjs };
export type { Dayjs };

export const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** The platform's restaurant clock, "20261221 17:30". */
const PLATFORM_TIME = 'YYYYMMDD HH:mm';

const PLATFORM_TEXT = /(\d{1,4})(\d{1,2})(\d{1,2}) (\d{1,2}):(\d{1,2})/;
const STORED_TEXT = /^\d{1,4}-\d{1,2}-\d{1,2}T\d{1,2}:\d{1,2}:00.\d{1,3}Z$/;

/** True for a time as the platform wrote it, not yet turned into a zoned time or stored by us. */
export function isPlatformTime(value: unknown): value is string {
  return typeof value === 'string' && PLATFORM_TEXT.test(value);
}

/** The start of an offset suffix: -5 gives "-0", 10 gives "+". */
export function offsetPrefix(hours: number): string {
  return (hours > 0 ? '+' : '-') + (Math.abs(hours) < 10 ? '0' : '');
}

/** The whole suffix: -5 gives "-0500". Restaurants keep whole hours, a device may not. */
function offsetSuffix(hours: number): string {
  const size = Math.abs(hours);
  return `${offsetPrefix(hours)}${Math.floor(size)}${String((size % 1) * 60).padStart(2, '0')}`;
}

/**
 * Reads a restaurant's wall clock as an ISO text with its offset. A zoned time is labelled with the offset, not converted;
 * a UTC text, as a stored time leaves it, passes unchanged; anything else gives nothing.
 */
export function parseOloDate(value: string | Dayjs | null | undefined, utcoffset: number): string | undefined {
  const text = dayjs.isDayjs(value) ? value.format(PLATFORM_TIME) : (value ?? '');
  const parts = PLATFORM_TEXT.exec(text);
  if (parts) {
    const [, year, month, day, hour, minute] = parts;
    return `${year}-${month}-${day}T${hour}:${minute}:00${offsetSuffix(utcoffset)}`;
  }
  return STORED_TEXT.test(text) ? text : undefined;
}

/** The same instant on a clock that runs at this offset from UTC, or on the device's while the offset is unknown. */
export function atOffset(value: string | Date | Dayjs, utcoffset?: number | null): Dayjs {
  // Some browsers read an offset only with its colon, "-05:00".
  const time = dayjs(typeof value === 'string' ? value.replace(/([+-]\d{2})(\d{2})$/, '$1:$2') : value);
  // In hours: Day.js reads a number up to 16 as such, and a larger one as minutes.
  return utcoffset == null ? time : time.utcOffset(utcoffset);
}

/** The number of the present minute. Only `Clock` changes it. */
export const minute = signal(0);

/**
 * Now, to the second, on a clock that runs at this offset from UTC; without one, on the device's. A `computed`, an `effect` or a
 * template that calls it runs again each minute.
 */
export function nowAt(utcoffset?: number | null): Dayjs {
  minute();
  return atOffset(new Date(), utcoffset).millisecond(0);
}

/**
 * A time field of a record, at the restaurant's offset or, while that is unknown, the device's. A wall clock of the platform
 * and one already read keep their figures, a text from storage keeps its instant, and what is no time gives nothing.
 */
export function zonedTime(value: unknown, utcoffset?: number | null): Dayjs | undefined {
  if (!value) return undefined;
  if (dayjs.isDayjs(value) && (utcoffset == null || value.utcOffset() === utcoffset * 60)) return value;
  const text = value as string | Dayjs;
  // The device's own offset changes with the season, so it is that of the day in question.
  const offset = utcoffset ?? dayjs(text, PLATFORM_TIME).utcOffset() / 60;
  const time = atOffset(parseOloDate(text, offset) ?? text, utcoffset);
  return time.isValid() ? time : undefined;
}
