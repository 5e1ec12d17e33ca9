/*
 * Turns the short restaurant rows into the full records that the routes return, and works out
 * their opening calendars. A record is built anew for each call from the row, its city and a given
 * time; the calendars follow only when they are read. For them, the present time is shifted to the
 * restaurant's local time, each day of the window gets its opening minutes, and these become
 * wall-clock texts. Kitchen facts that don't belong in the record have their own lookup.
 */
import { clock, DAY, fromWallClock, HOUR, utcOffset, wallClock, weekdayOf } from '../ground/clock';
import type { Calendar, CalendarRange, Store } from '../ground/records';
import { pointBeside } from './places';
import { CITIES, ORDINARY, STORES, type Hours, type MenuDifferences, type StoreRow } from './stores.data';

/** First and last day of the requested calendars, as "20261221". By default from yesterday to seven days ahead. */
export interface Window {
  /**
   * Text that is no date counts as missing, so the default applies.
   */
  from?: string;
  /**
   * Inclusive, but cut to 60 days after the first day.
   */
  to?: string;
}

/** The calendar with the hours of each hand-off mode. */
export const MODE_CALENDARS: Record<string, string> = {
  pickup: 'carryout',
  curbside: 'curbsidepickup',
  drivethru: 'drivethru',
  dinein: 'business',
  delivery: 'delivery',
  dispatch: 'dispatch',
};
/**
 * Keyed by calendar type, not by mode. Each type that `MODE_CALENDARS` can give needs a label
 * here.
 */
const LABELS: Record<string, string> = {
  business: 'Business',
  carryout: 'Carryout',
  curbsidepickup: 'Curbside Pickup',
  drivethru: 'Drive-Thru',
  delivery: 'Delivery',
  dispatch: 'Dispatch',
};

/**
 * Picks the window out of a query whose parameters carry a prefix.
 */
export function windowOf(query: unknown): Window {
  const { gorvel_calendars_from: from, gorvel_calendars_to: to } = query as Record<string, string | undefined>;
  return { from, to };
}

/**
 * Includes restaurants that are hidden from search; callers filter them out where needed.
 */
export function storesAt(now: Date, window?: Window): Store[] {
  return STORES.map((row) => storeOf(row, now, window));
}

export function storeById(id: number, window?: Window): Store | undefined {
  const row = STORES.find((store) => store.id === id);
  return row && storeOf(row, clock.now(), window);
}

const SHARED_MENU: MenuDifferences = { without: [], soldOut: [], prices: 1, isTestKitchen: false };

/** Returns facts of a restaurant that its record doesn't contain, such as kitchen time, fees and tax. */
export function kitchenDataOf(id: number) {
  // An unknown id gets the facts of the first row, whereas `storeById` returns `undefined` for it.
  const row = STORES.find((store) => store.id === id) ?? STORES[0];
  const { lead, bagFee = 0, suggestedTip = null, modes } = row;
  const { paysInStore = true, asksFullAddress = false, hasDisclaimers = true } = row;
  return {
    lead,
    bagFee,
    suggestedTip,
    modes,
    taxRate: cityOf(row).taxRate,
    menu: { ...SHARED_MENU, ...row.menu },
    paysInStore,
    asksFullAddress,
    hasDisclaimers,
  };
}

/**
 * Start and end of a day's opening hours, in minutes from midnight; `null` on a closed day. The end may be on the next
 * day.
 */
function openingOf(hours: Hours, minuteOfDay: number, isToday: boolean): [number, number] | null {
  const hour = Math.floor(minuteOfDay / 60);
  // Wraps a minute into one day. The 1440 is added first because `%` keeps a minus sign in
  // JavaScript.
  const within = (minute: number) => (minute + 1440) % 1440;
  switch (hours) {
    case 'always':
      return [0, 1440];
    case 'open': {
      // Opened four to five hours ago: at 14:20 the hours are 10:00 to 22:00. At 01:30 they are
      // 21:00 to 09:00, and the present falls into yesterday's range.
      const start = within((hour - 4) * 60);
      return [start, start + 12 * 60];
    }
    case 'closing': {
      // Closes in 15 to 29 minutes, on a quarter hour: at 14:20 the end is 14:45 and the start
      // 04:45. The end is returned as start plus ten hours, so that it stays after the start when
      // that wraps to the evening before.
      const end = Math.ceil((minuteOfDay + 15) / 15) * 15;
      const start = within(end - 10 * 60);
      return [start, start + 10 * 60];
    }
    case 'later': {
      // Opens on the second full hour from now: at 14:20 the hours are 16:00 to 24:00.
      const start = within((hour + 2) * 60);
      return [start, start + 8 * 60];
    }
    case 'closed today':
      return isToday ? null : [6 * 60, 23 * 60];
    case 'usual':
      return [6 * 60, 23 * 60];
  }
}

const cityOf = (row: StoreRow) => CITIES.find((city) => city.name === row.city)!;

/**
 * Later spreads win: defaults, then values from row and city, then `differs`. The telephone number
 * takes three digits of the id, so a longer id doesn't lengthen it.
 */
function storeOf(row: StoreRow, now: Date, window: Window = {}): Store {
  const city = cityOf(row);
  const [streetaddress, crossstreet, zip] = row.address;
  const utcoffset = utcOffset(city.zone, now);
  const offers = (mode: string) => row.modes.includes(mode);
  const slug = row.name.toLowerCase().replaceAll(' ', '-');
  return {
    ...ORDINARY,
    id: row.id,
    extref: `7${row.id}`,
    slug,
    name: row.name,
    storename: row.name,
    streetaddress,
    crossstreet,
    city: city.name,
    state: city.state,
    zip,
    country: 'US',
    telephone: `(${city.areaCode}) 555 0${String(row.id).slice(0, 3)}`,
    ...pointBeside(city, ...row.milesFromCentre),
    utcoffset,
    canpickup: offers('pickup'),
    supportscurbside: offers('curbside'),
    supportsdrivethru: offers('drivethru'),
    supportsdinein: offers('dinein'),
    candeliver: offers('delivery'),
    supportsdispatch: offers('dispatch'),
    // Computed only when it is read, because most requests need no opening hours.
    get calendars() {
      return { calendar: calendarsOf(row, now, utcoffset, window) };
    },
    ...row.differs,
    gorvel: {
      calendars_source: 'olo',
      dma_code: city.market,
      redirect: null,
      primary_pci_provider: null,
      supportspickuplane: false,
      ...row.gorvel,
    },
  };
}

function calendarsOf(row: StoreRow, now: Date, utcoffset: number, window: Window): Calendar[] {
  // Business and carryout hours exist even for a restaurant without modes. The Set drops the
  // repeats that "pickup" and "dinein" bring.
  const types = [...new Set(['business', 'carryout', ...row.modes.map((mode) => MODE_CALENDARS[mode])])];
  // Shifted so that plain division gives the local day and minute: at an offset of -5, 02:00 UTC
  // counts as 21:00 on the day before.
  const local = now.getTime() + utcoffset * HOUR;
  const today = Math.floor(local / DAY);
  // Starts with yesterday, whose hours may run past midnight into today.
  const first = dayNumber(window.from) ?? today - 1;
  const last = Math.min(dayNumber(window.to) ?? today + 7, first + 60);
  return types.map((type) => {
    // Only the start moves: Main Street is open from 0:00, but its curbside pickup starts at
    // 01:00.
    const delay = type === 'curbsidepickup' ? (row.curbsideDelay ?? 0) : 0;
    const ranges: CalendarRange[] = [];
    for (let day = first; day <= last; day++) {
      const opening = openingOf(row.hours, Math.floor((local % DAY) / 60_000), day === today);
      if (opening) ranges.push(rangeOf(day, opening[0] + delay, opening[1]));
    }
    return { type, label: LABELS[type], ranges };
  });
}

/**
 * The day number is local already, hence the offset of 0. Minutes from 1440 on fall on the next
 * day, but the weekday stays that of the opening day.
 */
function rangeOf(day: number, startMinute: number, endMinute: number): CalendarRange {
  const at = (minute: number) => wallClock(new Date(day * DAY + minute * 60_000), 0);
  return { weekday: weekdayOf(at(0)), start: at(startMinute), end: at(endMinute) };
}

/** Days from 1970 to "20261221"; `null` for any other text. */
function dayNumber(date = '') {
  const time = fromWallClock(date, 0).getTime();
  return Number.isNaN(time) ? null : time / DAY;
}
