import type { Account, Address } from '../ground/records';

export const PASSWORD = 'Demo1234!';
/** The verification code for every member. */
export const CODE = '123456';

export interface MemberRow {
  email: string;
  firstName: string;
  lastName: string;
  confirmed?: boolean;
  /** Differences from the default profile. */
  profile?: Record<string, unknown>;
}

export const MEMBERS: MemberRow[] = [
  {
    email: 'ann@example.com',
    firstName: 'Ann',
    lastName: 'Lee',
    profile: { birthday: '05/17/1904', referralCode: 'ANN1', favouriteLocationIds: '101' },
  },
  { email: 'new@example.com', firstName: 'Noa', lastName: 'New', profile: { zipCode: null, phone: null } },
  { email: 'nophone@example.com', firstName: 'Sid', lastName: 'Silent', profile: { phone: null } },
  { email: 'terms@example.com', firstName: 'Tess', lastName: 'Reed', profile: { termsAcceptDate: null } },
  {
    email: 'oldterms@example.com',
    firstName: 'Otto',
    lastName: 'Reed',
    profile: { termsAcceptDate: '2020-01-15T12:00:00.000Z' },
  },
  { email: 'empty@example.com', firstName: 'Emma', lastName: 'Field', profile: { qrCode: null } },
  { email: 'unconfirmed@example.com', firstName: 'Una', lastName: 'Waits', confirmed: false },
];

const address = (id: number, more: Partial<Address> = {}): Address => ({
  id,
  building: 'Apt 4',
  streetaddress: '12 Oak Ave',
  city: 'Dayton',
  state: 'OH',
  zipcode: '45402',
  phonenumber: '9375550100',
  specialinstructions: 'The bell does not ring. Please knock.',
  isdefault: false,
  latitude: 39.7631,
  longitude: -84.1885,
  ...more,
});

/** The third repeats the first. The last has the same street and building, but in another city. */
export const ADDRESSES: Address[] = [
  address(31, { isdefault: true }),
  address(32, {
    building: null,
    streetaddress: '480 Elm St',
    zipcode: '45409',
    specialinstructions: null,
    latitude: 39.7402,
    longitude: -84.1811,
  }),
  address(33),
  address(34, { city: 'Columbus', zipcode: '43215', latitude: 39.9601, longitude: -82.9971 }),
];

const account = (id: string, more: Partial<Account>): Account => ({
  accountid: id,
  accountidstring: id,
  accounttype: 'creditcard',
  cardtype: null,
  cardsuffix: '',
  expiration: '',
  description: '',
  removable: true,
  isdefault: false,
  balance: null,
  ...more,
});

const giftCard = (id: string, cardsuffix: string, balance: number) =>
  account(id, {
    accounttype: 'giftcard',
    cardsuffix,
    description: `Gift card ${cardsuffix}`,
    balance: { success: true, balance, message: null },
  });

/** A valid card, an expired one, a gift card with a balance and an empty one. */
export const ACCOUNTS: Account[] = [
  account('acc-1', {
    cardtype: 'Visa',
    cardsuffix: '4242',
    expiration: '12/39',
    description: 'Visa 4242',
    isdefault: true,
  }),
  account('acc-2', { cardtype: 'Amex', cardsuffix: '3005', expiration: '01/24', description: 'Amex 3005' }),
  giftCard('acc-3', '1200', 12),
  giftCard('acc-4', '0000', 0),
];

/** Points that the sample member earned, each with its age in days. The oldest were spent or have expired. */
export const CHECK_INS: [number, number][] = [
  [130, 20],
  [95, 100],
  [110, 280],
  [85, 340],
  ...[10, 12, 14, 15, 16, 17, 18, 19, 20, 17, 18, 19, 20, 21, 18, 17, 19].map((points, index): [number, number] => [
    points,
    372 + index * 9,
  ]),
];

export interface SampleLine {
  /** Chain-wide id of the product. */
  product: number;
  quantity?: number;
  /** Names of options; otherwise the defaults or the first one. */
  with?: string[];
}

export interface OrderRow {
  vendorid: number;
  mode: string;
  daysAgo: number;
  lines: SampleLine[];
  /** Completed by default. */
  state?: 'completed' | 'starts when seen' | 'scheduled' | 'waiting' | 'waiting for the guest' | 'canceled';
  /** Whether the order's restaurant no longer exists. */
  storeIsGone?: boolean;
}

const USUAL: SampleLine[] = [
  { product: 1202, with: ['Single', 'Aged Cheddar'] },
  { product: 1501, with: ['Large'] },
];

/** Contains each hand-off mode and each order status. */
export const ORDERS: OrderRow[] = [
  {
    vendorid: 102,
    mode: 'curbside',
    daysAgo: 0,
    state: 'starts when seen',
    lines: [{ product: 1301 }, { product: 1705 }],
  },
  {
    vendorid: 101,
    mode: 'delivery',
    daysAgo: 0,
    state: 'starts when seen',
    lines: [{ product: 1103, with: ['Lemonade'] }],
  },
  { vendorid: 101, mode: 'pickup', daysAgo: 0, state: 'scheduled', lines: [{ product: 1401, with: ['Sweet Corn'] }] },
  { vendorid: 110, mode: 'pickup', daysAgo: 1, state: 'waiting', lines: [{ product: 1201 }] },
  { vendorid: 101, mode: 'pickup', daysAgo: 3, lines: USUAL },
  { vendorid: 105, mode: 'drivethru', daysAgo: 9, lines: [{ product: 1504 }, { product: 1702 }] },
  { vendorid: 101, mode: 'dinein', daysAgo: 16, lines: [{ product: 1002 }, { product: 1006, quantity: 2 }] },
  { vendorid: 106, mode: 'dispatch', daysAgo: 24, lines: [{ product: 1507 }, { product: 1903 }] },
  { vendorid: 109, mode: 'pickup', daysAgo: 33, lines: [{ product: 1302 }, { product: 1706 }] },
  { vendorid: 101, mode: 'pickup', daysAgo: 41, state: 'canceled', lines: [{ product: 1204 }] },
  { vendorid: 101, mode: 'pickup', daysAgo: 58, storeIsGone: true, lines: [{ product: 1203 }] },
  { vendorid: 113, mode: 'pickup', daysAgo: 77, lines: [{ product: 1601, quantity: 2 }, { product: 1804 }] },
];

/** Orders that anyone can open: pickup, curbside, and one that the guest starts. */
export const GUEST_ORDERS: (OrderRow & { id: string })[] = [
  { id: 'o-1', vendorid: 101, mode: 'pickup', daysAgo: 0, state: 'waiting', lines: USUAL },
  {
    id: 'o-2',
    vendorid: 102,
    mode: 'curbside',
    daysAgo: 0,
    state: 'waiting',
    lines: [{ product: 1201 }, { product: 1501 }],
  },
  {
    id: 'o-3',
    vendorid: 110,
    mode: 'pickup',
    daysAgo: 0,
    state: 'waiting for the guest',
    lines: [{ product: 1303 }],
  },
];

/** A restaurant that no longer exists, in orders and favourites. */
export const GONE_STORE = { vendorid: 999_999, vendorname: 'Old Harbor', vendorextref: '7999' };

/** The first equals an order, the second has a sold-out item, and two have the same name. */
export const FAVES: { name: string; vendorid: number; lines: SampleLine[]; storeIsGone?: boolean }[] = [
  { name: 'The usual', vendorid: 101, lines: USUAL },
  { name: 'Sunday walk', vendorid: 109, lines: [{ product: 1801 }, { product: 1706 }] },
  { name: 'Movie night', vendorid: 101, lines: [{ product: 1507 }, { product: 1701, quantity: 2 }] },
  { name: 'Movie night', vendorid: 110, lines: [{ product: 1502 }, { product: 1702 }] },
  { name: 'By the water', vendorid: 101, storeIsGone: true, lines: [{ product: 1203 }] },
];

export const FAVOURITE_STORES = [101, 110];

export const SAVED_PRODUCTS: { name: string; line: SampleLine; available: boolean }[] = [
  { name: 'My perfect burger', line: { product: 1201, with: ['Smoked Gouda', 'Avocado'] }, available: true },
  { name: 'Shake, but more', line: { product: 1701, with: ['Maple Drizzle', 'Crushed Cookie'] }, available: true },
  { name: 'Gone but not forgotten', line: { product: 1208 }, available: false },
];
