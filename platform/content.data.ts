/** Content that editors maintain in production. Images are files in `/stub/images/`. */
export const OPTIONS = [
  { name: 'enableMapAutoDisplay', value: 'true', description: '' },
  { name: 'Home_Page_mainpromo', value: '', image: 'unwrapped.webp' },
  { name: 'Home_Page_bottompromo', value: '', image: 'sunrise-stack.webp' },
  { name: 'Location_Finder_promo_map', value: '', image: 'triple.webp' },
];

/**
 * Only file names. The route puts the folder in front, so "star.webp" is sent as
 * "/stub/images/star.webp".
 */
export const PAGE_IMAGES = [
  { page: 'home', image: 'maple-classic.webp' },
  { page: 'rewards', image: 'star.webp' },
  { page: 'locations', image: 'pin.webp' },
];

/**
 * Defaults for every entry. They must be spread first, so that an entry's own fields replace them,
 * as "Order now" replaces the empty `ctaLabel`. Fields that an entry does not set are sent as
 * empty texts instead of being absent.
 */
const entry = {
  subtitle1: '',
  image1Uri: '',
  image2Uri: '',
  image1Alt: '',
  image2Alt: '',
  attribute1: '',
  ctaLabel: '',
  ctaUri: '',
  cta1Label: '',
  cta1Uri: '',
  cta1Alt: '',
  cta2Label: '',
  cta2Uri: '',
  cta2Alt: '',
  startsAt: '2020-01-01T00:00:00.000Z',
  endsAt: '2099-12-31T00:00:00.000Z',
  startTime: '12:00 AM',
  endTime: '11:59 PM',
  daysOfWeek: 'Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday',
  externalContentUri: '',
  createdAt: '2020-01-01T00:00:00.000Z',
  updatedAt: '2020-01-01T00:00:00.000Z',
};

/** Loaded by `contentType` and `ref`. */
export const ENTRIES = [
  {
    ...entry,
    id: 1,
    contentType: 'MapleysContentModal',
    ref: 'universal-modal',
    title1: "Welcome to Mapley's",
    body: '<p>Fresh from the grill, sweet from the tree.</p>',
    ctaLabel: 'Order now',
    ctaUri: '/locations',
    isActive: false,
  },
  {
    ...entry,
    id: 2,
    contentType: 'MapleysContentBanner',
    ref: 'Homepage-banner',
    title1: 'Breakfast until 10:30',
    body: '<p>Pancakes with real maple syrup.</p>',
    isActive: true,
  },
];

/**
 * Both flags are off here. The two variants below copy this record and turn on one flag each.
 */
const tip = (key: number) => ({ key, isDefault: false, isCustom: false });
const usualTip = (key: number) => ({ ...tip(key), isDefault: true });
/**
 * One object shared by both lists, so changing it in place would affect pickup and delivery alike.
 */
const CUSTOM_TIP = { ...tip(0), isCustom: true };

/**
 * Each list has one default, 15 for pickup and 18 for delivery, and ends with the custom tip.
 */
export const TIPPING_OPTIONS = {
  pickup: [tip(10), usualTip(15), tip(20), CUSTOM_TIP],
  delivery: [tip(15), usualTip(18), tip(25), CUSTOM_TIP],
};

/**
 * Sent as a bare array, without the `content` or `data` wrapper of the other lists.
 */
export const COUNTRIES = [
  { code: 'US', name: 'United States' },
  { code: 'CA', name: 'Canada' },
];
