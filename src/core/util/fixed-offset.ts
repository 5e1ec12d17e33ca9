import type { Dayjs, PluginFunc } from 'dayjs';

/** What Day.js keeps inside: a date, whether its UTC fields count, and the minutes from UTC. */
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

/** As Day.js reads a number: up to 16 it means hours. */
function minutesOf(offset: number | string): number | undefined {
  if (typeof offset === 'string') return undefined;
  return Math.abs(offset) <= 16 ? offset * 60 : offset;
}

/**
 * Day.js keeps a time at a fixed offset on the device's own clock. There it is an hour off after a change to or from
 * daylight saving, and moves when an offset is set twice. This plug-in, added after `utc`, keeps it in UTC fields.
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

  // Asked for "s", Day.js wants the date whose fields it may set.
  proto.toDate = function (type) {
    return type === 's' && offsetOf(this) ? new Date(inside(this).$d) : toDate.call(this, type);
  };
};
