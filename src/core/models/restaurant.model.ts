/*
 * Holds a restaurant's data and answers whether it is open, which hours to show and how guests can
 * order. The constructor adapts the sent record before it goes to `initialize`: it builds the
 * calendars and the menu, completes the directions link, replaces availability messages and may
 * turn off online ordering. Hours are computed on each read: a calendar is looked up by type, its
 * ranges are shifted to the restaurant's UTC offset, and they are compared with the present time.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { atOffset, Dayjs, nowAt, WEEKDAYS } from '../util/date';
import { BaseModel, ModelData, withModels } from './base.model';
import { HANDOFF_MODES, HandoffMode, TimeMode } from './basket-mode';
import { Calendar, CalendarRange } from './calendar.model';
import { RestaurantCustomField } from './custom-field.model';
import { Menu } from './menu.model';

/** A row of a week's opening hours. */
export interface HoursLabel {
  day: string;
  hours: string;
}

/** Today's opening range of a calendar. */
interface HoursForToday {
  start?: Dayjs;
  end?: Dayjs;
  hasHoursToday: boolean;
  openNow: boolean;
}

/** Fields that the platform adds to the ordering back end's restaurant. */
interface RestaurantExtension {
  calendars_source?: string | null;
  dma_code?: string | null;
  /** URL of an external site that replaces ordering in the app. */
  redirect?: string | null;
  primary_pci_provider?: string | null;
  supportspickuplane?: boolean;
  [key: string]: unknown;
}

/** The platform nests the list of calendars in a record. */
type SentRestaurant = Partial<Omit<Restaurant, 'calendars' | 'menu'>> & {
  calendars?: { calendar?: object[] | null } | Calendar[] | null;
  menu?: object;
};

const CLOCK = 'h:mm A';
/** Getters that depend on the time. Older stored copies contain them as values, which must be ignored. */
const TIME_DEPENDENT = ['isOpen', 'hasHoursForToday', 'hoursLabelToday', 'carryoutHoursLabel', 'dispatchHoursLabel'];
const isMidnight = (time: Dayjs) => !time.hour() && !time.minute();

export class Restaurant extends BaseModel {
  /**
   * `null!` only satisfies the compiler: the field holds null until data arrives, although its
   * type says otherwise. The same goes for the other fields written this way.
   */
  id: number = null!;
  name: string = null!;
  storename: string = null!;
  slug: string = null!;
  extref: string = null!;
  brand: string | null = null;
  url: string | null = null;
  mobileurl: string | null = null;
  telephone: string = null!;
  streetaddress: string = null!;
  crossstreet: string | null = null;
  city: string = null!;
  state: string = null!;
  zip: string = null!;
  country: string | null = null;
  latitude: number = null!;
  longitude: number = null!;
  /** Miles from the searched point. */
  distance: number | null = null;
  /** Whole hours from UTC. */
  utcoffset: number = null!;
  header_image_url: string | null = null;
  created_at: string | null = null;
  updated_at: string | null = null;
  metadata: unknown = null;

  canpickup: boolean = null!;
  candeliver: boolean = null!;
  supportscurbside: boolean = null!;
  supportsdispatch: boolean = null!;
  supportsdrivethru: boolean = null!;
  supportsdinein: boolean = null!;
  supportsmanualfire: boolean = null!;
  allowhandoffchoiceatmanualfire: boolean = null!;
  supportsonlineordering: boolean = null!;
  supportsguestordering: boolean = null!;
  supportsgrouporders: boolean = null!;
  supportsbaskettransfers: boolean = null!;
  supportscoupons: boolean = null!;
  supportsloyalty: boolean = null!;
  supportsfeedback: boolean = null!;
  supportstip: boolean = null!;
  supportssplitpayments: boolean = null!;
  supportsspecialinstructions: boolean = null!;
  specialinstructionsmaxlength: number | null = null;
  supportsproductrecipientnames: boolean = null!;
  productrecipientnamelabel: string | null = null;
  supportsnationalmenu: boolean = null!;
  requiresphonenumber: boolean = null!;
  hasolopass: boolean = null!;
  supportedcardtypes: string | null = null;
  maximumpayinstoreorder: number | null = null;
  minimumdeliveryorder: number | null = null;
  deliveryfee: number | null = null;
  deliveryarea: string | null = null;
  'dispatch-distance': number | null = null;
  advanceonly: boolean = null!;
  advanceorderdays: number | null = null;
  acceptsordersbeforeopening: boolean = null!;
  acceptsordersuntilclosing?: boolean;

  isavailable: boolean = null!;
  is_coming_soon: boolean = null!;
  availabilitymessage: string | null = null;
  customerfacingmessage: string | null = null;

  supportedtimemodes: TimeMode[] = [];
  customfields: RestaurantCustomField[] = [];
  /**
   * Null means that the hours are unknown, while an empty list means that there are none, which
   * counts as closed.
   */
  calendars: Calendar[] | null = null;
  labels: { key: string | null; value: string | null }[] = [];

  hideFromSearch = false;
  externalFavorite = false;
  directionsURL = 'https://www.google.com/maps/dir/?api=1';
  menu?: Menu;
  gorvel?: RestaurantExtension;

  constructor(data?: ModelData<Restaurant> | null) {
    super();
    if (!data) return;
    const record = withModels<SentRestaurant>(data, { customfields: RestaurantCustomField });
    const { utcoffset, latitude, longitude, availabilitymessage: message } = record;
    if (record.calendars && !Array.isArray(record.calendars)) {
      const { calendar: sent } = record.calendars;
      // The offset comes after the spread, so it wins over one in the calendar itself. A record
      // without a list gives null, which keeps the hours unknown instead of closed.
      record.calendars = sent?.map((calendar) => new Calendar({ ...calendar, utcoffset })) ?? null;
    }
    if (latitude && longitude) {
      this.directionsURL = encodeURI(`${this.directionsURL}&destination=${latitude},${longitude}`);
    }
    // A kiosk can't open a restaurant's own ordering site, because the guest couldn't return to the app.
    const isElsewhere = !!CoreEnvironment.isKiosk && !!record.gorvel?.redirect;
    // A missing `isavailable` also turns ordering off. `canOrder` relies on this step, because it
    // doesn't read `isavailable` itself.
    if (!record.isavailable || isElsewhere) record.supportsonlineordering = false;
    if (message) record.availabilitymessage = CoreEnvironment.availabilityMessages?.[message] ?? message;
    // The menu receives this restaurant before `initialize` has run, so the constructor of `Menu`
    // can't read the sent fields from it yet.
    if (record.menu && !(record.menu instanceof Menu)) record.menu = new Menu({ ...record.menu, restaurant: this });
    // The ignored names have a getter but no setter, so assigning a stored value to one would
    // throw in strict mode.
    this.initialize({ ...record, ignore: TIME_DEPENDENT });
    // Lists are sorted by name, so it must be a text.
    this.name ??= '';
  }

  // Getters, because a restaurant may stay in memory overnight. `null` or `undefined` means that the calendars are
  // unknown.

  get isOpen(): boolean | null {
    // An empty list is truthy, so it gives false; null calendars give null.
    return this.calendars && this.determineIfOpen();
  }

  get hasHoursForToday(): boolean | undefined {
    return this.calendars ? this.getHoursForToday().hasHoursToday : undefined;
  }

  get hoursLabelToday(): string | undefined {
    return this.calendars ? this.getLabel(this.getHoursForToday()) : undefined;
  }

  get carryoutHoursLabel(): HoursLabel[] | undefined {
    return this.calendars ? this.generateLabels('business') : undefined;
  }

  get dispatchHoursLabel(): HoursLabel[] | undefined {
    return this.calendars ? this.generateLabels(this.candeliver ? 'delivery' : 'dispatch') : undefined;
  }

  getHours(type: string): Calendar | undefined {
    return this.calendars?.find((calendar) => calendar.type === type);
  }

  getBusinessHours(): Calendar | undefined {
    return this.getHours('business');
  }

  getDeliveryHours(): Calendar | undefined {
    return this.getHours('delivery');
  }

  getDispatchHours(): Calendar | undefined {
    return this.getHours('dispatch');
  }

  /** The range that begins today, or that began yesterday and still runs. */
  getHoursForToday(type = 'business', now = nowAt(this.utcoffset)): HoursForToday {
    for (const range of this.getHours(type)?.ranges ?? []) {
      if (!range.start || !range.end) continue;
      const start = atOffset(range.start, this.utcoffset);
      const end = atOffset(range.end, this.utcoffset);
      // Both comparisons are strict: a range that ends at 22:00 is no longer open at exactly
      // 22:00.
      const openNow = now.isAfter(start) && now.isBefore(end);
      const today = now.format('YYYYMMDD');
      // The second part finds a range that passes midnight. At 01:00 on the 22nd, a range from
      // 22:00 on the 21st to 02:00 is found, because it is running and ends today. At 03:00 it no
      // longer matches, and without another range the day is closed. The first match in the list
      // wins.
      if (start.format('YYYYMMDD') === today || (openNow && end.format('YYYYMMDD') === today)) {
        return { start, end, hasHoursToday: true, openNow };
      }
    }
    return { hasHoursToday: false, openNow: false };
  }

  isOpenForBusiness(): boolean {
    return this.getHoursForToday().openNow;
  }

  determineIfOpen(): boolean {
    return this.isOpenForBusiness();
  }

  /** The hours of a range as text, or "Closed"; empty if another system has the hours. */
  getLabel(range?: Pick<CalendarRange, 'start' | 'end'> | HoursForToday | null): string {
    const source = this.gorvel?.calendars_source;
    // Must come before the check for a missing range; otherwise a restaurant whose hours are kept
    // elsewhere would be shown as closed.
    if (source && source !== 'olo') return '';
    if (!range?.start || !range.end) return 'Closed';
    const start = atOffset(range.start, this.utcoffset);
    const end = atOffset(range.end, this.utcoffset);
    // Midnight at both ends is checked first, or a full day would read "12:00 AM to midnight". A
    // range from midnight to 22:00 gives "12:00 AM to 10:00 PM".
    if (isMidnight(start) && isMidnight(end)) return '24 hours';
    return `${start.format(CLOCK)} to ${isMidnight(end) ? 'midnight' : end.format(CLOCK)}`;
  }

  getLabelObj(range: CalendarRange | string): HoursLabel {
    if (typeof range === 'string') return { day: range, hours: this.getLabel() };
    return { day: atOffset(range.start!, this.utcoffset).format('dddd'), hours: this.getLabel(range) };
  }

  /** Each weekday's hours, from Sunday. Ignores later weeks, because a day may be closed only this week. */
  generateLabels(type: string): HoursLabel[] {
    // On Monday 21 December the limit is 00:00 on the 28th, so a range on that later Monday is
    // dropped and can't fill in for today. The filter also drops ranges without a start, which
    // `getLabelObj` relies on.
    const nextWeek = nowAt(this.utcoffset).startOf('day').add(7, 'day');
    const ranges = (this.getHours(type)?.ranges ?? []).filter(({ start }) => start?.isBefore(nextWeek));
    // The weekdays in a calendar have three letters, so "Monday" is matched as "Mon". A day with
    // several ranges shows the first.
    return WEEKDAYS.map((day) => this.getLabelObj(ranges.find((range) => range.weekday === day.slice(0, 3)) ?? day));
  }

  getHoursLabelFor(type: string, index: number): string | undefined {
    const calendar = this.getHours(type);
    // Undefined if there is no such calendar, but a missing range at this index is labelled like a
    // closed day.
    return calendar && this.getLabel(calendar.ranges?.[index]);
  }

  canOrder(): boolean {
    return !!this.supportsonlineordering && !this.availabilitymessage;
  }

  canCarryout(): boolean {
    return this.canOrder();
  }

  canDeliver(): boolean {
    return !!(this.supportsdispatch || this.candeliver);
  }

  getDeliveryMode(): HandoffMode {
    if (this.candeliver) return 'delivery';
    // The restaurant's own delivery takes precedence over dispatch, and "pickup" is the answer if
    // it has neither.
    return this.supportsdispatch ? 'dispatch' : 'pickup';
  }

  supportsAsap(): boolean {
    return this.supportedtimemodes.includes('asap');
  }

  supportsManualFire(): boolean {
    // The list of time modes and the flag must both allow it. This method and the field
    // `supportsmanualfire` differ only in capitals.
    return this.supportedtimemodes.includes('manualfire') && !!this.supportsmanualfire;
  }

  getSupportedHandoffModes({ withDelivery = false } = {}): HandoffMode[] {
    // The values after the spread replace those of `getHandoffs`: both kinds of delivery are
    // merged into "delivery", which is offered only on request. The result follows the order of
    // `HANDOFF_MODES`.
    const offers = { ...this.getHandoffs(), delivery: withDelivery && this.canDeliver(), dispatch: false };
    return HANDOFF_MODES.filter((mode) => offers[mode]);
  }

  /** Whether the restaurant offers each hand-off mode. */
  getHandoffs(): Record<HandoffMode, boolean> {
    return {
      pickup: this.canpickup,
      curbside: this.supportscurbside,
      drivethru: this.supportsdrivethru,
      dinein: this.supportsdinein,
      delivery: this.candeliver,
      dispatch: this.supportsdispatch,
    };
  }

  setDistance(distance: number): void {
    this.distance = distance;
  }

  // For other brands.

  /** Returns the id of this restaurant's element in lists and on maps. */
  getGenericID(): string {
    return `location${this.id}`;
  }
}
