/** This file has the records of requests and responses. Times such as "20261221 17:30" are local to the restaurant. */

export interface Metadata {
  /**
   * Entries form a list, not a map, so the type allows the same key twice. A reader has to search,
   * for example with `find`, which takes the first match.
   */
  key: string;
  value: string;
}

export interface Image {
  groupname: string;
  filename: string;
  url: string | null;
}

export interface CalendarRange {
  weekday: string;
  start: string;
  end: string;
}

export interface Calendar {
  type: string;
  label: string;
  ranges: CalendarRange[];
}

export interface CustomField {
  id: number;
  label: string;
  required: boolean;
  /**
   * The text of a regular expression, since JSON can't carry a `RegExp`. Compile it with `new
   * RegExp` before use, and handle `null` first, because `new RegExp(null)` would look for the
   * word "null".
   */
  validationregex: string | null;
  qualificationcriteria: string | null;
}

export interface Store {
  id: number;
  extref: string;
  slug: string;
  name: string;
  storename: string;
  brand: string;
  url: string | null;
  mobileurl: string | null;
  header_image_url: string | null;
  streetaddress: string;
  crossstreet: string;
  city: string;
  state: string;
  zip: string;
  country: string;
  telephone: string;
  latitude: number;
  longitude: number;
  /**
   * May be absent altogether, unlike the fields above that are present but `null`. Sorting by it
   * needs a fallback, because subtracting `undefined` gives `NaN`.
   */
  distance?: number;
  utcoffset: number;
  isavailable: boolean;
  supportsonlineordering: boolean;
  availabilitymessage: string | null;
  customerfacingmessage: string | null;
  canpickup: boolean;
  supportscurbside: boolean;
  supportsdrivethru: boolean;
  supportsdinein: boolean;
  candeliver: boolean;
  supportsdispatch: boolean;
  minimumdeliveryorder: number;
  deliveryfee: number;
  maximumpayinstoreorder: number;
  supportedtimemodes: string[];
  advanceonly: boolean;
  advanceorderdays: number;
  acceptsordersbeforeopening: boolean;
  acceptsordersuntilclosing: boolean;
  supportsmanualfire: boolean;
  allowhandoffchoiceatmanualfire: boolean;
  supportsbaskettransfers: boolean;
  supportssplitpayments: boolean;
  supportstip: boolean;
  supportscoupons: boolean;
  supportsloyalty: boolean;
  supportsguestordering: boolean;
  requiresphonenumber: boolean;
  /**
   * One string, whereas `supportedtimemodes` is an array. `includes` therefore also finds parts of
   * words here.
   */
  supportedcardtypes: string;
  supportsproductrecipientnames: boolean;
  supportsspecialinstructions: boolean;
  specialinstructionsmaxlength: number | null;
  is_coming_soon: boolean;
  hideFromSearch: boolean;
  customfields: CustomField[];
  labels: Metadata[];
  metadata: Metadata[];
  /**
   * The array sits one level down, at `store.calendars.calendar`.
   */
  calendars: { calendar: Calendar[] };
  gorvel: {
    calendars_source: string;
    dma_code: string;
    redirect: string | null;
    primary_pci_provider: string | null;
    supportspickuplane: boolean;
  };
}

export interface Availability {
  /**
   * The type doesn't tie the three flags together. `always` can be true while `isdisabled` is true
   * as well, so none of them may be derived from another.
   */
  always: boolean;
  now: boolean;
  isdisabled: boolean;
}

export interface Option {
  id: number;
  optiongroup_id: number;
  chainoptionid: number;
  name: string;
  cost: number;
  isdefault: boolean;
  /**
   * `null` is not the same as 0, but a plain truth test such as `if (basecalories)` treats both
   * alike.
   */
  basecalories: number | null;
  maxcalories: number | null;
  availability: Availability;
  metadata: Metadata[];
  images: Image[];
  /**
   * Makes the menu a tree of any depth: a group has options, and an option can open further
   * groups. Code that searches or prices options must recurse. An empty array ends a branch,
   * because the field is required.
   */
  modifiers: OptionGroup[];
}

export interface OptionGroup {
  id: number;
  description: string;
  explanationtext: string | null;
  mandatory: boolean;
  minselects: number;
  maxselects: number;
  supportschoicequantities: boolean;
  choicequantityincrement: number | null;
  minchoicequantity: number | null;
  /**
   * Check for `null` before comparing. JavaScript counts `null` as 0 in `quantity > null`, so a
   * missing upper limit would refuse even a quantity of 1.
   */
  maxchoicequantity: number | null;
  minaggregatequantity: number | null;
  maxaggregatequantity: number | null;
  metadata: Metadata[];
  options: Option[];
}

export interface Product {
  id: number;
  chainproductid: number;
  category_id: number;
  name: string;
  slug: string;
  description: string;
  cost: number;
  basecalories: number | null;
  maxcalories: number | null;
  minimumquantity: number | null;
  maximumquantity: number | null;
  maximumbasketquantity: number | null;
  availability: Availability;
  unavailablehandoffmodes: string[];
  menuitemlabels: string[];
  images: Image[];
  metadata: Metadata[];
  /**
   * Optional here, although `Store` and `Basket` always have their `gorvel`, so read it with `?.`.
   */
  gorvel?: { upsell: unknown[] };
}

export interface Category {
  id: number;
  name: string;
  slug: string;
  description: string;
  metadata: Metadata[];
  images: Image[];
  products: Product[];
}

export interface Menu {
  id: number;
  store_id: number;
  imagepath: string;
  restaurant: Store;
  categories: Category[];
  singleusecategories: Category[];
}

/**
 * Not exported. Other modules can name this type as `Line['choices'][number]`.
 */
interface Choice {
  choiceid: number;
  optionid: number;
  name: string;
  quantity: number;
  price: number;
  indent: number;
  metric: number;
}

/**
 * The form of a line in responses. A request sends the smaller `LineInput`, whose choices have
 * just `choiceid` and `quantity`, so names and prices must be filled in on the server.
 */
export interface Line {
  id: number;
  productid: number;
  /**
   * Property names are case-sensitive, so this is a second field beside `productid`. Both are
   * required, and code that builds a line must set both.
   */
  productId: number;
  name: string;
  slug: string;
  quantity: number;
  totalcost: number;
  costperproduct: number;
  specialinstructions: string;
  recipient: string;
  status: string | null;
  disabled: boolean;
  choicecustomfields: unknown[];
  choices: Choice[];
}

export interface Address {
  id: number;
  building: string | null;
  streetaddress: string | null;
  city: string | null;
  state: string | null;
  zipcode: string | null;
  phonenumber: string | null;
  specialinstructions: string | null;
  isdefault: boolean;
  /**
   * The coordinates are required although the text parts above may be `null`, so code that creates
   * an address needs numbers for them in any case.
   */
  latitude: number;
  longitude: number;
}

/**
 * Used in responses and also stored as it is in `OpenBasket` and `PlacedOrder`, so a new required
 * field has to be set where a reward is applied, not just where a response is built.
 */
export interface BasketReward {
  rewardid: number;
  membershipid: number;
  /**
   * The text by which a request to apply a reward names it, such as "302" for a reward bought with
   * points or "offer-510" for an offer.
   */
  reference: string;
  externalreference: string;
  label: string;
  description: string;
  fineprint: string;
  imageurl: string;
  expirationdate: string | null;
  quantityavailable?: number;
  applied: boolean;
}

/**
 * The form sent to the app. The stored `OpenBasket` has no subtotal, tax or total, so a new amount
 * here needs a calculation, not a stored value.
 */
export interface Basket {
  id: string;
  vendorid: number;
  timemode: 'asap' | 'advance' | 'manualfire';
  deliverymode: string;
  timewanted: string | null;
  readytime: string | null;
  /**
   * Times in the form shown at the top have a fixed width and start with the year, so comparing
   * them as text gives their order: "20261221 17:30" is less than "20261221 18:00".
   */
  earliestreadytime: string;
  leadtimeestimateminutes: number;
  subtotal: number;
  salestax: number;
  tip: number;
  total: number;
  customerhandoffcharge: number;
  fees: { description: string; amount: number; note: string }[];
  totalfees: number;
  /**
   * A positive amount that `subtotal` doesn't yet reflect. Four items at 3.49 with a reward of 3
   * have a `subtotal` of 13.96 and a `discount` of 3, which leaves 10.96.
   */
  discount: number;
  discounts: { description: string; amount: number; type: string }[];
  coupon: { couponcode: string; description: string } | null;
  appliedrewards: BasketReward[];
  donations: { description: string; amount: number }[];
  allowstip: boolean;
  suggestedtippercentage: number | null;
  deliveryaddress: Address | null;
  customfields: {
    id: number;
    label: string;
    value: string | null;
    isrequired: boolean;
    scope: string;
    validationregex: string | null;
  }[];
  products: Line[];
  maximumbasketquantity: number | null;
  /**
   * The entries of `cross_sell` have no menu `id`, so find their products by
   * `Product.chainproductid`.
   */
  gorvel: { cross_sell: { chainproductid: number }[]; cross_sell_source_used: string; products: unknown[] };
}

/**
 * Unlike a basket, an order is stored in this full form, inside `PlacedOrder`. A new required
 * field must therefore also be given to the sample orders.
 */
export interface Order {
  id: string;
  oloid: string;
  orderref: string;
  vendorid: number;
  vendorname: string;
  vendorextref: string;
  status: 'Scheduled' | 'Pending Manual Fire' | 'In Progress' | 'Completed' | 'Canceled';
  /**
   * A plain string here, so the compiler won't notice a misspelled mode as it does for `Basket`.
   */
  timemode: string;
  deliverymode: string;
  deliveryaddress: Address | null;
  /**
   * Taken from `Basket` by indexed access, as are `fees` and `discounts` below, so a change to the
   * basket's fields changes the order's too.
   */
  customfields: Basket['customfields'];
  products: Line[];
  unavailableproducts: Line[];
  fees: Basket['fees'];
  discounts: Basket['discounts'];
  timeplaced: string;
  readytime: string | null;
  arrivalstatus: 'Not Arrived' | 'Arrived' | 'Delivered' | null;
  subtotal: number;
  salestax: number;
  tip: number;
  total: number;
  discount: number;
  customerhandoffcharge: number;
  taxes: { label: string; tax: number }[];
  iseditable: boolean;
  hasolopass: boolean;
  posreferenceresponse: string | null;
  billingaccountid: string | null;
  billingaccountids: string[];
}

/** A saved card or gift card. */
export interface Account {
  accountid: string;
  accountidstring: string;
  accounttype: 'creditcard' | 'giftcard';
  cardtype: string | null;
  cardsuffix: string;
  expiration: string;
  description: string;
  removable: boolean;
  isdefault: boolean;
  /**
   * Has three cases: `null` for no balance, `success` false, and `success` true. Check both before
   * showing the number, because `balance` must be filled in even when `success` is false.
   */
  balance: { success: boolean; balance: number; message: string | null } | null;
}

export interface BillingScheme {
  id: number;
  name: string;
  /**
   * Saved accounts exist just for the first two types, see `Account.accounttype`. A scheme of
   * another type still needs the `accounts` array, which can be empty.
   */
  type: 'creditcard' | 'giftcard' | 'payinstore' | 'external' | 'prepaid';
  cancheckbalance: boolean;
  supportsfulladdresscollection: boolean;
  supportssaveonfile: boolean;
  billingsettings: { name: string; value: string }[];
  fields: { name: string; type: string; label: string; minlength: number; maxlength: number; isMandatory: boolean }[];
  accounts: Account[];
}

/** A code that redeems a reward or offer at the restaurant's till (cash register). */
export interface Redemption {
  /**
   * The price in points isn't part of this record. `TillCode` keeps it beside the redemption,
   * where a refund can find it.
   */
  redemption_tracking_code: string;
  redeemable_id: number;
  redeemable_name: string;
  redeemable_description: string;
  created_at: string;
  expiring_at: string;
  redemption_image_url: string;
  redeemed_value: number | null;
}

export interface Offer {
  reward_id: number;
  redeemable_id: number;
  name: string;
  /** "details|terms" */
  description: string;
  reward_image_url: string;
  expiring_at?: string;
  expiring_at_tz?: string;
  /** JSON text with `key` and `keyword` */
  meta_data?: string;
  redemption_tracking_code?: string;
  redemption_details?: Redemption;
}

/** A reward that is bought with points. */
export interface Redeemable {
  redeemable_id: number;
  name: string;
  description: string;
  redeemable_image_url: string;
  points_required_to_redeem: number;
  meta_data?: string;
}

export interface LoyaltyEvent {
  event_title: string;
  event_type: string;
  /**
   * Text with sign and unit, such as "+109 Zivar", so it can't be added up. The member's number of
   * points is kept separately.
   */
  event_value: string;
  description: string;
  date: string;
  event_expiry: string | null;
  expired: boolean;
}

export interface Disclaimer {
  /** The app replaces this word in `disclaimer` by the picture. */
  code: string | null;
  name: string;
  /** HTML */
  disclaimer: string;
  /**
   * Has all fields of `Image`, so code that takes an `Image` accepts these entries too.
   */
  images: { groupname: string; description: string; isdefault: boolean; filename: string; url: string | null }[];
}
