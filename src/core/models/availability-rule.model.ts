import { Dayjs, WEEKDAYS } from '../util/date';
import { BaseModel, copyOf, ModelData } from './base.model';
import type { Menu } from './menu.model';
import type { Restaurant } from './restaurant.model';

const GROUPS = [
  { word: /everyday/i, days: WEEKDAYS },
  { word: /weekday/i, days: WEEKDAYS.slice(1, 6) },
  { word: /weekend/i, days: ['Saturday', 'Sunday'] },
];

/** When and where a product or a category is available. */
export class AvailabilityRule extends BaseModel {
  /** English weekday names such as "Monday", or "everyday", "weekdays" and "weekends". */
  day: string[] = [];
  startTime: string | null = null;
  endTime: string | null = null;
  /** `extref` of the restaurants; empty for all. */
  storeIds: string[] = [];
  menu?: Menu;
  restaurant?: Restaurant;

  constructor(data?: ModelData<AvailabilityRule> | null) {
    super();
    if (!data) return;
    const record = copyOf(data);
    const days = listOf(record['day']);
    record['day'] = days.length ? days.map(dayName) : ['everyday'];
    record['storeIds'] = listOf(record['storeIds']);
    const { startTime, endTime } = record as { startTime?: string; endTime?: string };
    record['startTime'] = !startTime || /^open$/i.test(startTime) ? '00:00' : startTime;
    record['endTime'] = !endTime || /close/i.test(endTime) || endTime === '24:00' ? '23:59' : endTime;
    this.initialize(record);
  }

  /** Whether this local time and this restaurant are allowed. Start and end are included. */
  allows(time: Dayjs, restaurantReference?: string | null): boolean {
    const minute = time.hour() * 60 + time.minute();
    return (
      this.days().includes(WEEKDAYS[time.day()]) &&
      minutesOf(this.startTime) <= minute &&
      minute <= minutesOf(this.endTime) &&
      (!this.storeIds.length || this.storeIds.includes(restaurantReference ?? ''))
    );
  }

  private days(): string[] {
    return this.day.flatMap((day) => GROUPS.find(({ word }) => word.test(day))?.days ?? day);
  }
}

function listOf(value: unknown): string[] {
  const entries = Array.isArray(value) ? value : String(value ?? '').split(',');
  return entries.map((entry) => String(entry).trim()).filter(Boolean);
}

/** Converts "mon", "Mo" or "1" to "Monday". Returns unknown text unchanged. */
function dayName(text: string): string {
  const day = text.trim().toLowerCase();
  const named = WEEKDAYS.find((name, index) =>
    [String(index), ...[name, name.slice(0, 3), name.slice(0, 2)].map((form) => form.toLowerCase())].includes(day),
  );
  return named ?? text;
}

function minutesOf(clock: string | null): number {
  const [hour, minute] = (clock ?? '').split(':').map(Number);
  return hour * 60 + (minute || 0);
}
