import { signal } from '@angular/core';
import dayjs, { type Dayjs } from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat';
import calendar from 'dayjs/plugin/calendar';
import customParseFormat from 'dayjs/plugin/customParseFormat';
import utc from 'dayjs/plugin/utc';
import { fixedOffset } from './fixed-offset';

// Sets up Day.js. Import it from this file, never from the package.
dayjs.extend(utc);
dayjs.extend(fixedOffset);
dayjs.extend(customParseFormat);
dayjs.extend(advancedFormat);
dayjs.extend(calendar);
// Day.js 1.11 formats a date to check whether it is valid, also before each formatting. This check is faster.
dayjs.extend((_options, { prototype }) => {
  prototype.isValid = function () {
    return !Number.isNaN(this.valueOf());
  };
});

export { dayjs };
export type { Dayjs };

export const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** A restaurant's local time from the platform, "20261221 17:30". */
const PLATFORM_TIME = 'YYYYMMDD HH:mm';

const PLATFORM_TEXT = /(\d{1,4})(\d{1,2})(\d{1,2}) (\d{1,2}):(\d{1,2})/;
const STORED_TEXT = /^\d{1,4}-\d{1,2}-\d{1,2}T\d{1,2}:\d{1,2}:00.\d{1,3}Z$/;

/** Whether the value is a time as the platform sends it, neither converted nor stored by the app. */
export function isPlatformTime(value: unknown): value is string {
  return typeof value === 'string' && PLATFORM_TEXT.test(value);
}

/** Returns the start of an offset suffix: -5 gives "-0", 10 gives "+". */
export function offsetPrefix(hours: number): string {
  return (hours > 0 ? '+' : '-') + (Math.abs(hours) < 10 ? '0' : '');
}

/** Returns the suffix for an offset: -5 gives "-0500". Restaurants have whole hours, but a device may not. */
function offsetSuffix(hours: number): string {
  const size = Math.abs(hours);
  return `${offsetPrefix(hours)}${Math.floor(size)}${String((size % 1) * 60).padStart(2, '0')}`;
}

/**
 * Converts a restaurant's local time to ISO text with its offset. A `Dayjs` keeps its hour. Returns UTC text of a whole
 * minute unchanged, and `undefined` for anything else.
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

/**
 * Returns the same moment at this offset from UTC in hours. Without an offset, a `Dayjs` keeps its own, and all else
 * gets the device's time zone.
 */
export function atOffset(value: string | Date | Dayjs, utcoffset?: number | null): Dayjs {
  // Safari needs a colon in the offset, "-05:00": https://github.com/iamkun/dayjs/issues/917
  const time = dayjs(typeof value === 'string' ? value.replace(/([+-]\d{2})(\d{2})$/, '$1:$2') : value);
  // Day.js treats a number up to 16 as hours, and a larger one as minutes.
  return utcoffset == null ? time : time.utcOffset(utcoffset);
}

/** Changes each minute. Only `Clock` sets it. */
export const minute = signal(0);

/**
 * Returns the current time at this offset from UTC, or by default in the device's time zone. A `computed`, an `effect`
 * or a template that calls this function runs again each minute.
 */
export function nowAt(utcoffset?: number | null): Dayjs {
  minute();
  return atOffset(new Date(), utcoffset).millisecond(0);
}

/**
 * Reads a record's time at the restaurant's offset, or at the device's if that is unknown. A local time of the platform
 * and a `Dayjs` keep their hour, and a text from storage keeps its moment. Returns `undefined` if the value is no time.
 */
export function zonedTime(value: unknown, utcoffset?: number | null): Dayjs | undefined {
  if (!value) return undefined;
  if (dayjs.isDayjs(value) && (utcoffset == null || value.utcOffset() === utcoffset * 60)) return value;
  const text = value as string | Dayjs;
  // The device's offset changes with the season, so use the one of that day.
  const offset = utcoffset ?? dayjs(text, PLATFORM_TIME).utcOffset() / 60;
  const time = atOffset(parseOloDate(text, offset) ?? text, utcoffset);
  return time.isValid() ? time : undefined;
}
