/*
 * Holds the sample cities and restaurants, and the defaults that their records share. A restaurant
 * is a short row that states mainly what sets it apart; `storeOf` lays it over `ORDINARY` and the
 * facts of its city to make a full record, and `kitchenDataOf` reads the kitchen, fee and payment
 * fields from it. Rows point to their city by name. The arrays are shared by all requests, so code
 * that reads them must not change them in place.
 */
import type { CustomField, Metadata, Store } from '../ground/records';

/** Opening hours. Most are relative to the present time, so that each kind exists at any time of day. */
export type Hours = 'always' | 'open' | 'closing' | 'later' | 'closed today' | 'usual';

/**
 * Facts that all restaurants of a city share. `name` is the key that rows refer to, and the
 * address search matches typed text against it.
 */
export interface City {
  name: string;
  state: string;
  stateName: string;
  /**
   * Time zone name from which `storeOf` gets the offset to UTC, and so the local day and opening
   * hours.
   */
  zone: string;
  /**
   * The centre of the city. Restaurants and found addresses are placed by miles from this point.
   */
  latitude: number;
  longitude: number;
  /**
   * A fraction, not a percentage: 0.075 means 7.5%, and 0 means no tax.
   */
  taxRate: number;
  /**
   * Becomes the start of the telephone number, as in "(937) 555 0101".
   */
  areaCode: string;
  /**
   * Goes into the record as `dma_code`.
   */
  market: string;
}

/** The id of a restaurant with the complete menu. It takes no orders. */
export const GLOBAL_MENU = 84451;

/**
 * The order matters when a text names only a state: the search takes the first city that fits, so
 * "OH" leads to Dayton and not to Columbus. A new city also needs at least one row in `STORES`,
 * because an address typed without a zip code borrows that of the city's first restaurant.
 */
export const CITIES: City[] = [
  {
    name: 'Dayton',
    state: 'OH',
    stateName: 'Ohio',
    zone: 'America/New_York',
    latitude: 39.7589,
    longitude: -84.1916,
    taxRate: 0.075,
    areaCode: '937',
    market: '542',
  },
  {
    name: 'Columbus',
    state: 'OH',
    stateName: 'Ohio',
    zone: 'America/New_York',
    latitude: 39.9612,
    longitude: -82.9988,
    taxRate: 0.075,
    areaCode: '614',
    market: '535',
  },
  {
    name: 'Salem',
    state: 'OR',
    stateName: 'Oregon',
    zone: 'America/Los_Angeles',
    latitude: 44.9429,
    longitude: -123.0351,
    taxRate: 0,
    areaCode: '503',
    market: '820',
  },
  {
    name: 'Salt Lake City',
    state: 'UT',
    stateName: 'Utah',
    zone: 'America/Denver',
    latitude: 40.7608,
    longitude: -111.891,
    taxRate: 0.071,
    areaCode: '801',
    market: '770',
  },
];

/** Differences from the shared menu. */
export interface MenuDifferences {
  /** Chain-wide ids of missing categories and products; `soldOut` has chain-wide ids, too. */
  without: number[];
  soldOut: number[];
  /** Factor on all prices. */
  prices: number;
  /** Whether the restaurant sells only products that fail on purpose. */
  isTestKitchen: boolean;
}

/**
 * The short form of a restaurant. `milesFromCentre` is turned into coordinates: Main Street's [1,
 * 0.7] lies one mile north of the centre of Dayton, which adds 1 / 69 or about 0.0145 degrees to
 * the latitude, and 0.7 miles east.
 */
export interface StoreRow {
  /**
   * Must be unique, since lookups take the first row that fits. The record's `extref` is a 7
   * followed by this id, unless `differs` sets another.
   */
  id: number;
  /**
   * Also gives the slug, in lower case with hyphens for spaces: "Main Street" becomes
   * "main-street". Two equal names would share a slug, and only the first could be found by it.
   */
  name: string;
  /**
   * Must equal the `name` of a city exactly. `cityOf` doesn't check this, and building the record
   * fails without a city.
   */
  city: string;
  /** Street, crossing street, zip code. */
  address: [string, string, string];
  /** North and east. */
  milesFromCentre: [number, number];
  /**
   * A kind, not times: `openingOf` works out the minutes whenever the calendars are read, so the
   * same row gives other hours later in the day.
   */
  hours: Hours;
  /** Hand-off modes. A new basket gets the first. */
  modes: string[];
  /** Preparation minutes for up to two items, and for more. */
  lead: [number, number];
  /** Minutes from opening until curbside pickup starts. */
  curbsideDelay?: number;
  /**
   * Counts as 0 when it is left out.
   */
  bagFee?: number;
  /**
   * Becomes `null` when it is left out, which differs from a suggestion of 0.
   */
  suggestedTip?: number;
  /**
   * Laid over the shared menu's settings one field at a time, so a row with only `prices` still
   * has empty `without` and `soldOut` lists.
   */
  menu?: Partial<MenuDifferences>;
  /** Whether guests can pay in the restaurant; true by default. */
  paysInStore?: boolean;
  /** Whether card payments need the full billing address. */
  asksFullAddress?: boolean;
  /** Whether the menu has disclaimers, for example on allergens; true by default. */
  hasDisclaimers?: boolean;
  /** Overrides fields of the response. */
  differs?: Partial<Store>;
  /**
   * Kept apart from `differs` because `storeOf` sets the record's `gorvel` object after spreading
   * `differs`; a `gorvel` in there would be replaced. These fields are merged one by one with the
   * defaults instead.
   */
  gorvel?: Partial<Store['gorvel']>;
}

/** Defaults for all restaurants. */
export const ORDINARY = {
  brand: "Mapley's",
  url: null,
  mobileurl: null,
  header_image_url: null,
  customerfacingmessage: null,
  isavailable: true,
  supportsonlineordering: true,
  availabilitymessage: null,
  minimumdeliveryorder: 0,
  deliveryfee: 0,
  maximumpayinstoreorder: 0,
  supportedtimemodes: ['asap', 'advance'],
  advanceonly: false,
  advanceorderdays: 7,
  acceptsordersbeforeopening: false,
  acceptsordersuntilclosing: false,
  supportsmanualfire: false,
  allowhandoffchoiceatmanualfire: false,
  supportsbaskettransfers: true,
  supportssplitpayments: true,
  supportstip: true,
  supportscoupons: true,
  supportsloyalty: true,
  supportsguestordering: true,
  supportsproductrecipientnames: false,
  supportsspecialinstructions: true,
  specialinstructionsmaxlength: 120,
  requiresphonenumber: true,
  supportedcardtypes: 'Visa, Mastercard, American Express, Discover',
  is_coming_soon: false,
  hideFromSearch: false,
  customfields: [],
  labels: [],
  metadata: [],
} satisfies Partial<Store>;

/**
 * Main Street and the Test Kitchen hold this same array, and `kitchenDataOf` hands it out
 * uncopied, so sorting or changing it in place would affect both. A mode added here needs an entry
 * in `MODE_CALENDARS`, too.
 */
const ALL_MODES = ['pickup', 'curbside', 'drivethru', 'dinein', 'delivery', 'dispatch'];

/**
 * Makes a question that is asked for curbside orders only. Capitol Square overrides the criteria
 * with `null` to lift that limit.
 */
const field = (id: number, label: string, required: boolean): CustomField => ({
  id,
  label,
  required,
  validationregex: null,
  qualificationcriteria: 'curbsidepickupordersonly',
});

const RIVERSIDE_LABELS: Metadata[] = [
  { key: 'curbside instructions', value: 'Park in a spot with a red leaf. We bring your food to the car.' },
  { key: 'pickup instructions', value: 'Your bag waits on the shelf beside the door. Look for your name.' },
];

/**
 * The order has effects. `kitchenDataOf` falls back to the first row for an unknown id, and the
 * first row of a city gives the zip code for addresses typed without one, 45402 in Dayton. The
 * first three digits of the zip codes tell the cities apart in the address search (454 Dayton, 432
 * Columbus, 973 Salem, 841 Salt Lake City), so a row whose digits belong to another city would
 * send some searches there.
 */
export const STORES: StoreRow[] = [
  {
    id: 101,
    name: 'Main Street',
    city: 'Dayton',
    address: ['210 Main St', 'at 2nd', '45402'],
    milesFromCentre: [1, 0.7],
    hours: 'always',
    modes: ALL_MODES,
    lead: [10, 10],
    curbsideDelay: 60,
    differs: { supportsproductrecipientnames: true, deliveryfee: 2.99 },
  },
  {
    id: 102,
    name: 'Riverside',
    city: 'Dayton',
    address: ['48 Riverside Dr', 'at Monument Ave', '45405'],
    milesFromCentre: [1.9, -1.2],
    hours: 'open',
    modes: ['pickup', 'curbside', 'dispatch'],
    lead: [12, 12],
    differs: {
      labels: RIVERSIDE_LABELS,
      customfields: [field(10, 'Car make', true), field(11, 'Car colour', true), field(12, 'Other notes', false)],
    },
  },
  {
    id: 103,
    name: 'Airport Road',
    city: 'Dayton',
    address: ['3300 Airport Rd', 'near Terminal Dr', '45414'],
    milesFromCentre: [5.2, 1.5],
    hours: 'closed today',
    modes: ['pickup', 'dispatch'],
    lead: [12, 12],
  },
  {
    id: 104,
    name: 'University Gate',
    city: 'Dayton',
    address: ['15 College Park Ave', 'at Brown St', '45409'],
    milesFromCentre: [-1.8, 0.9],
    hours: 'open',
    modes: ['pickup'],
    lead: [10, 10],
    differs: {
      supportsonlineordering: false,
      availabilitymessage: 'We are taking orders at the counter only this week. Come on in!',
    },
  },
  {
    id: 105,
    name: 'Market Hall',
    city: 'Columbus',
    address: ['59 Market St', 'at Spruce', '43215'],
    milesFromCentre: [0.9, -0.7],
    hours: 'closing',
    modes: ['pickup', 'drivethru'],
    lead: [10, 10],
    bagFee: 0.1,
    menu: { without: [10, 1604, 1401, 1502, 1801, 1802, 1803] },
  },
  {
    id: 106,
    name: 'North Side',
    city: 'Columbus',
    address: ['2780 North High St', 'at Weber Rd', '43202'],
    milesFromCentre: [4.1, -0.4],
    hours: 'always',
    modes: ['dispatch'],
    lead: [12, 12],
    suggestedTip: 20,
    // A delivery-only restaurant has no counter.
    paysInStore: false,
    hasDisclaimers: false,
  },
  {
    id: 107,
    name: 'Depot',
    city: 'Columbus',
    address: ['400 Depot St', 'behind the old station', '43215'],
    milesFromCentre: [-1.1, -1.3],
    hours: 'open',
    modes: ['curbside'],
    lead: [10, 10],
  },
  {
    id: 108,
    name: 'Fairgrounds',
    city: 'Columbus',
    address: ['717 East 17th Ave', 'at the main gate', '43211'],
    milesFromCentre: [2.4, 1.2],
    hours: 'open',
    modes: ['pickup'],
    lead: [10, 10],
    differs: { supportsonlineordering: false },
    gorvel: { redirect: '/demo/outside' },
  },
  {
    id: 109,
    name: 'Old Mill',
    city: 'Columbus',
    address: ['8 Mill Race Ln', 'at River Rd', '43206'],
    milesFromCentre: [-2.9, 1.8],
    hours: 'later',
    modes: ['pickup', 'curbside'],
    lead: [12, 12],
    menu: { soldOut: [1706] },
  },
  {
    id: 110,
    name: 'Capitol Square',
    city: 'Salem',
    address: ['900 Court St NE', 'at Winter St', '97301'],
    milesFromCentre: [0.7, 0.8],
    hours: 'always',
    modes: ['pickup', 'curbside', 'drivethru'],
    lead: [10, 10],
    asksFullAddress: true,
    differs: {
      supportedtimemodes: ['asap', 'advance', 'manualfire'],
      supportsmanualfire: true,
      allowhandoffchoiceatmanualfire: true,
      customfields: [{ ...field(13, 'timewanted', false), qualificationcriteria: null }],
    },
  },
  {
    id: 111,
    name: 'Harbor Road',
    city: 'Salem',
    address: ['1240 Harbor Rd', 'at Front St', '97304'],
    milesFromCentre: [1.6, -2.2],
    hours: 'open',
    modes: ['pickup', 'delivery'],
    lead: [12, 12],
    differs: {
      supportedtimemodes: ['asap'],
      advanceorderdays: 0,
      supportsbaskettransfers: false,
      supportssplitpayments: false,
      deliveryfee: 3.49,
    },
    gorvel: { primary_pci_provider: 'OLO_CHECKOUT_JS' },
  },
  {
    id: 112,
    name: 'Temple View',
    city: 'Salt Lake City',
    address: ['77 North West Temple', 'at 100 North', '84103'],
    milesFromCentre: [0.9, -0.5],
    hours: 'usual',
    modes: ['pickup'],
    lead: [10, 10],
    differs: { is_coming_soon: true, isavailable: false },
  },
  {
    id: 113,
    name: 'Liberty Road',
    city: 'Salt Lake City',
    address: ['1310 Liberty Rd', 'at 900 South', '84105'],
    milesFromCentre: [-2.1, 1.4],
    hours: 'open',
    modes: ['pickup', 'delivery'],
    lead: [12, 22],
    menu: { prices: 1.1 },
    differs: { minimumdeliveryorder: 10, deliveryfee: 3.99, maximumpayinstoreorder: 50, supportstip: false },
  },
  {
    id: 114,
    name: 'Test Kitchen',
    city: 'Dayton',
    address: ['1 Proving Ground Ln', 'off Old Troy Pike', '45424'],
    milesFromCentre: [7.4, 5.1],
    hours: 'always',
    modes: ALL_MODES,
    lead: [10, 10],
    menu: { isTestKitchen: true },
    differs: { deliveryfee: 2.99 },
  },
  {
    id: GLOBAL_MENU,
    name: 'Menu Only',
    city: 'Dayton',
    address: ['210 Main St', 'at 2nd', '45402'],
    milesFromCentre: [0.8, 0.6],
    hours: 'always',
    modes: [],
    lead: [10, 10],
    differs: { extref: '999', hideFromSearch: true, supportsonlineordering: false },
  },
];
