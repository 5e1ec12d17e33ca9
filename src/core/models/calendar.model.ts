import { Dayjs, zonedTime } from '../util/date';
import { BaseModel, copyOf, ModelData } from './base.model';

/** An opening range, in the restaurant's time zone. */
export class CalendarRange extends BaseModel {
  id: number | null = null;
  calendar_id: number | null = null;
  /** The day of `start`, "Sun" to "Sat". */
  weekday: string = null!;
  start: Dayjs | null = null;
  end: Dayjs | null = null;
  utcoffset: number | null = null;
  created_at: string | null = null;
  updated_at: string | null = null;

  constructor(data?: ModelData<CalendarRange> | null) {
    super();
    const record = copyOf<CalendarRange>(data);
    for (const key of ['start', 'end'] as const) {
      if (record[key]) record[key] = zonedTime(record[key], record.utcoffset);
    }
    this.initialize(record);
  }
}

/** A restaurant's opening hours, in general or for one kind of hand-off. */
export class Calendar extends BaseModel {
  created_at: string | null = null;
  id: number | null = null;
  label: string | null = null;
  store_id: number | null = null;
  /** "business", "carryout", "curbsidepickup", "drivethru", "delivery" or "dispatch" */
  type: string = null!;
  updated_at: string | null = null;
  ranges: CalendarRange[] | null = null;
  utcoffset: number | null = null;

  constructor(data?: ModelData<Calendar> | null) {
    super();
    const record = copyOf<Calendar>(data);
    const { ranges, utcoffset } = record;
    record.ranges = ranges?.map((range) => new CalendarRange({ ...range, utcoffset })) ?? null;
    this.initialize(record);
  }
}
