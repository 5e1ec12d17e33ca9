/** The platform's clock: real time, shifted by `/demo/clock` and by tests. All platform code reads the time from it. */
class Clock {
  private ahead = 0;

  now() {
    return new Date(Date.now() + this.ahead);
  }

  set(time: Date) {
    this.ahead = time.getTime() - Date.now();
  }

  add(seconds: number) {
    this.ahead += seconds * 1000;
  }

  reset() {
    this.ahead = 0;
  }
}

export const clock = new Clock();

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** Formats a time as "20261221 17:30". `utcoffset` is in hours. */
export function wallClock(time: Date, utcoffset: number) {
  const iso = new Date(time.getTime() + utcoffset * HOUR).toISOString();
  return `${iso.slice(0, 10).replaceAll('-', '')} ${iso.slice(11, 16)}`;
}

/** Parses "20261221 17:30", or "20261221" as midnight. Returns an invalid date for any other text. */
export function fromWallClock(text: string, utcoffset: number) {
  const [, year, month, day, time = '00:00'] = /^(\d{4})(\d\d)(\d\d)(?: (\d\d:\d\d))?$/.exec(text) ?? [];
  return new Date(Date.parse(`${year}-${month}-${day}T${time}:00Z`) - utcoffset * HOUR);
}

export const WEEKDAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

/** Returns "Mon" for "20261221" or "20261221 17:30". */
export const weekdayOf = (text: string) => WEEKDAYS[fromWallClock(text, 0).getUTCDay()];

/** By zone, because creating a format takes much longer than using it. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** Whole hours from UTC in a zone such as "America/New_York", daylight saving included. */
export function utcOffset(zone: string, time: Date) {
  const format = formats.get(zone) ?? new Intl.DateTimeFormat('en-US', { timeZone: zone, timeZoneName: 'longOffset' });
  formats.set(zone, format);
  return Number(/GMT([+-]\d\d)/.exec(format.format(time))?.[1] ?? 0);
}
