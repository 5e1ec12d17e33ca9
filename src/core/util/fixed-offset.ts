import type { Dayjs, PluginFunc } from 'dayjs';

/** The internal fields of Day.js: a date, whether its UTC fields are used, and the offset in minutes. */
interface Inside {
  $d: Date;
  $u?: boolean;
  $offset?: number;
}

type Proto = Omit<Dayjs, 'utcOffset' | 'toDate'> & {
  utcOffset(offset?: number | string, keepLocalTime?: boolean): Dayjs | number;
  toDate(type?: string): Date;
};

const MINUTE = 60_000;

/** Treats numbers up to 16 as hours, like Day.js. */
function minutesOf(offset: number | string): number | undefined {
  if (typeof offset === 'string') return undefined;
  return Math.abs(offset) <= 16 ? offset * 60 : offset;
}

/**
 * Day.js stores times with a fixed offset in the device's time zone. They are wrong by an hour after a change to or
 * from daylight saving, and when an offset is set twice: https://github.com/iamkun/dayjs/issues/2218. This plug-in
 * stores them in UTC fields. Add it after `utc`.
 */
export const fixedOffset: PluginFunc = (_options, DayjsClass, dayjs) => {
  const proto = DayjsClass.prototype as Proto;
  const { utcOffset, valueOf, toDate } = proto;
  const inside = (time: unknown) => time as Inside;
  const offsetOf = (time: unknown) => (inside(time).$u && inside(time).$offset) || 0;

  proto.utcOffset = function (this: Dayjs, offset, keepLocalTime) {
    if (offset === undefined) return offsetOf(this) || utcOffset.call(this);
    const minutes = minutesOf(offset) ?? (utcOffset.call(this, offset) as Dayjs).utcOffset();
    if (!minutes) return utcOffset.call(this, offset, keepLocalTime);
    if (offsetOf(this) === minutes) return this;
    const clock = this.valueOf() + (keepLocalTime ? this.utcOffset() : minutes) * MINUTE;
    return Object.assign(dayjs.utc(clock), { $offset: minutes });
  };

  proto.valueOf = function () {
    const offset = offsetOf(this);
    return offset ? inside(this).$d.getTime() - offset * MINUTE : valueOf.call(this);
  };

  // `startOf` and `endOf` set the fields of the date that `toDate('s')` returns.
  proto.toDate = function (type) {
    return type === 's' && offsetOf(this) ? new Date(inside(this).$d) : toDate.call(this, type);
  };
};
